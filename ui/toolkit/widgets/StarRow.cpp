#include "ui/toolkit/widgets/StarRow.h"

#include <algorithm>

namespace Corvane::Interface::StarRow {

namespace {

void ChangeStarsState(const Stars& stars, size_t last) {
    for (size_t i = 0; i < stars.size(); ++i)
        if (stars[i])
            stars[i]->SetOn(i <= last);
}

}  // namespace

void Init(const Stars& stars) {
    for (size_t i = 0; i < stars.size(); ++i)
        if (stars[i])
            stars[i]->OnButtonClick.Set([stars, i](Button&) { ChangeStarsState(stars, i); });
    ChangeStarsState(stars, stars.size());
}

int CountOn(const Stars& stars) {
    return int(std::ranges::count_if(stars, [](const auto& s) { return s && s->GetOn(); }));
}

}  // namespace Corvane::Interface::StarRow
