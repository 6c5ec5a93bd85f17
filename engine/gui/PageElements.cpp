#include "engine/gui/PageElements.h"

#include <litehtml/el_anchor.h>
#include <litehtml/el_body.h>
#include <litehtml/el_break.h>
#include <litehtml/el_div.h>
#include <litehtml/el_font.h>
#include <litehtml/el_image.h>
#include <litehtml/el_para.h>
#include <litehtml/el_table.h>
#include <litehtml/el_td.h>
#include <litehtml/el_tr.h>
#include <strings.h>
#include <time.h>

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <string>

namespace Engine::PageElements {

namespace {

constexpr double LongestWork = 5;          // Seconds
constexpr long WidestCell = 1000;          // Columns, and as many rows.
constexpr int StepsBetweenLooks = 20'000;  // At the clock, which takes long to answer.
/// Of all tables. litehtml makes room for each, also where a row is shorter than others.
constexpr std::int64_t MostPlaces = 4'000'000;
constexpr int DeepestTable = 8;

struct Account {
    double end = std::numeric_limits<double>::infinity();
    int steps = 0;  // Since the last look at the clock.
    std::int64_t rows = 0, widestRow = 0;
} account;

void Work(int steps) {
    account.steps += steps;
    if (account.steps < StepsBetweenLooks)
        return;
    account.steps = 0;
    CheckPatience();
}

void AddRow(const litehtml::element& row) {
    std::int64_t width = 0;  // Of its cells, in this row and those below.
    for (size_t i = 0; i < row.get_children_count(); ++i) {
        const auto cell = row.get_child(static_cast<int>(i));
        if (cell->get_display() == litehtml::display_table_cell)
            width += std::int64_t{std::atoi(cell->get_attr("colspan", "1"))} *
                     std::atoi(cell->get_attr("rowspan", "1"));
    }
    account.widestRow = std::max(account.widestRow, width);
    account.rows += width > 0 || row.get_display() == litehtml::display_table_row;
    if (account.rows * account.widestRow > MostPlaces)
        throw TooMuch("its tables are too large");
}

/// The value of "colspan" or "rowspan"; whatever else stands there counts as 1.
std::string Span(const char* value) {
    return std::to_string(std::clamp(std::strtol(value ? value : "", nullptr, 10), 1L, WidestCell));
}

template <class Element>
class Watched : public Element {
public:
    using Element::Element;
    using Element::select;

    void set_attr(const char* name, const char* value) override {
        const std::string_view attribute = name;
        const bool isSpan = attribute == "colspan" || attribute == "rowspan";
        Element::set_attr(name, isSpan ? Span(value).c_str() : value);
    }
    int select(const litehtml::css_selector& selector, bool applyPseudo) override {
        Work(1);
        return HasClassesOf(selector.m_right) ? Element::select(selector, applyPseudo)
                                              : litehtml::select_no_match;
    }
    int render(int x, int y, int width, bool isSecond) override {
        Work(StepsBetweenLooks / 20);
        return Element::render(x, y, width, isSecond);
    }
    void parse_styles(bool isAgain) override {
        Element::parse_styles(isAgain);
        // Around parts of tables litehtml puts the rest of one, which nothing could hold here.
        if (!this->have_parent() && this->m_display != litehtml::display_none)
            this->m_display = litehtml::display_block;
        AddRow(*this);
    }

private:
    /// Most elements fail here: litehtml would take five times as long to see it.
    bool HasClassesOf(const litehtml::css_element_selector& selector) const {
        const auto has = [this](const std::string& name) {
            return std::ranges::any_of(this->m_class_values, [&](const std::string& own) {
                return own.size() == name.size() && strcasecmp(own.c_str(), name.c_str()) == 0;
            });
        };
        return std::ranges::all_of(selector.m_attrs, [&](const auto& attribute) {
            return attribute.condition != litehtml::select_equal ||
                   attribute.attribute != "class" || std::ranges::all_of(attribute.class_val, has);
        });
    }
};

template <class Element>
std::shared_ptr<litehtml::element> MakeOne(const std::shared_ptr<litehtml::document>& document) {
    return std::make_shared<Element>(document);
}

void CheckTables(const litehtml::element& element, int around) {
    const litehtml::style_display display = element.get_display();
    const int tables =
        around + (display == litehtml::display_table || display == litehtml::display_inline_table);
    if (tables > DeepestTable)
        throw TooMuch("too many tables lie in one another");
    for (size_t i = 0; i < element.get_children_count(); ++i)
        CheckTables(*element.get_child(static_cast<int>(i)), tables);
}

}  // namespace

void CheckTables(const litehtml::element& page) {
    CheckTables(page, 0);
}

double WorkedSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

Patience::Patience() {
    account = {.end = WorkedSeconds() + LongestWork};
}

Patience::~Patience() {
    account = {};
}

void CheckPatience() {
    if (WorkedSeconds() > account.end)
        throw TooMuch("laying it out takes too long");
}

std::shared_ptr<litehtml::element> Make(std::string_view tag,
                                        const std::shared_ptr<litehtml::document>& document) {
    using namespace litehtml;
    // The elements that litehtml has for these tags. Null: those that are never seen.
    constexpr std::pair<std::string_view, decltype(&MakeOne<html_tag>)> Makers[] = {
        {"a", MakeOne<Watched<el_anchor>>},
        {"body", MakeOne<Watched<el_body>>},
        {"br", MakeOne<Watched<el_break>>},
        {"div", MakeOne<Watched<el_div>>},
        {"font", MakeOne<Watched<el_font>>},
        {"img", MakeOne<Watched<el_image>>},
        {"p", MakeOne<Watched<el_para>>},
        {"table", MakeOne<Watched<el_table>>},
        {"td", MakeOne<Watched<el_td>>},
        {"th", MakeOne<Watched<el_td>>},
        {"tr", MakeOne<Watched<el_tr>>},
        {"base", nullptr},
        {"link", nullptr},
        {"script", nullptr},
        {"style", nullptr},
        {"title", nullptr},
    };
    const auto maker = std::ranges::find(
        Makers, tag, &std::pair<std::string_view, decltype(&MakeOne<html_tag>)>::first);
    if (maker == std::end(Makers))
        return MakeOne<Watched<html_tag>>(document);
    return maker->second ? maker->second(document) : nullptr;
}

}  // namespace Engine::PageElements
