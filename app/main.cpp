#include <cstdio>

int main() {
    std::puts("Kelvara 2");
}
