#include <fmt/format.h>
#include <openssl/evp.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <thread>

#include "engine/runtime/Runtime.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/resources/demo/Demo.h"

namespace Demo {

namespace {

std::map<std::string, const Command*>& Commands() {
    static std::map<std::string, const Command*> commands;
    return commands;
}

std::vector<std::function<void(const std::filesystem::path&)>>& FixtureMakers() {
    static std::vector<std::function<void(const std::filesystem::path&)>> makers;
    return makers;
}

void Run(const std::string& name, std::vector<std::string> words) {
    Arguments arguments(std::move(words));
    if (name == "--make-fixtures") {
        const std::filesystem::path folder = arguments.Next();
        arguments.End();
        for (const auto& make : FixtureMakers())
            make(folder);
        return;
    }
    const auto command = Commands().find(name);
    if (command == Commands().end())
        throw UsageError();
    Engine::Options options;
    options.display = Engine::DisplayMode::Offscreen;
    Engine::Runtime runtime(options);
    Corvane::Dispatcher::Instance()->Ensure();
    command->second->run(arguments);
}

void PrintUsage() {
    fmt::print(stderr, "usage: resources_demo --make-fixtures FOLDER\n");
    for (const auto& [name, command] : Commands())
        fmt::print(stderr, "       resources_demo {}\n", command->usage);
}

}  // namespace

Command::Command(std::string name, std::string text, Function function)
    : usage(std::move(text)), run(std::move(function)) {
    Commands()[std::move(name)] = this;
}

Fixtures::Fixtures(std::function<void(const std::filesystem::path&)> make) {
    FixtureMakers().push_back(std::move(make));
}

std::string Arguments::Next() {
    if (words_.empty() || words_.front().starts_with("--"))
        throw UsageError();
    std::string word = words_.front();
    words_.erase(words_.begin());
    return word;
}

bool Arguments::Flag(const std::string& name) {
    return std::erase(words_, name) > 0;
}

std::optional<std::string> Arguments::Value(const std::string& name) {
    const auto option = std::find(words_.begin(), words_.end(), name);
    if (option == words_.end())
        return {};
    if (option + 1 == words_.end())
        throw UsageError();
    std::string value = *(option + 1);
    words_.erase(option, option + 2);
    return value;
}

std::optional<int> NumberOf(Arguments& arguments, const std::string& option) {
    const auto text = arguments.Value(option);
    if (text && (text->empty() || text->size() > 5 ||
                 text->find_first_not_of("0123456789") != std::string::npos))
        throw UsageError();
    return text ? std::optional(std::stoi(*text)) : std::nullopt;
}

void Arguments::End() const {
    if (!words_.empty())
        throw UsageError();
}

int StepUntil(const std::function<bool()>& condition) {
    int frames = 0;
    for (; !condition(); ++frames) {
        Engine::Runtime::Current()->Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return frames;
}

std::string Sha256(const std::filesystem::path& path) {
    EVP_MD_CTX* context = EVP_MD_CTX_new();
    EVP_DigestInit_ex(context, EVP_sha256(), nullptr);
    std::ifstream file(path, std::ios::binary);
    for (std::vector<char> block(1 << 20); file.read(block.data(), block.size()) || file.gcount();)
        EVP_DigestUpdate(context, block.data(), file.gcount());
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_DigestFinal_ex(context, digest, &size);
    EVP_MD_CTX_free(context);
    std::string text;
    for (unsigned i = 0; i < size; ++i)
        text += fmt::format("{:02x}", digest[i]);
    return text;
}

}  // namespace Demo

int main(int argc, char** argv) {
    try {
        if (argc < 2)
            throw Demo::UsageError();
        Demo::Run(argv[1], {argv + 2, argv + argc});
        return 0;
    } catch (const Demo::UsageError&) {
        Demo::PrintUsage();
        return 2;
    } catch (const std::exception& error) {
        std::fflush(stdout);
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
