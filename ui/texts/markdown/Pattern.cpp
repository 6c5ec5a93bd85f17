#include "ui/texts/markdown/Pattern.h"

#define PCRE2_CODE_UNIT_WIDTH 8
#include <fmt/format.h>
#include <pcre2.h>

#include <array>
#include <stdexcept>

#include "engine/core/Log.h"

namespace Corvane::Markdown {

struct CompiledPattern {
    ~CompiledPattern() {
        pcre2_match_context_free(limits);
        pcre2_code_free(code);
    }
    pcre2_code* code = nullptr;
    pcre2_match_context* limits = nullptr;
};

namespace {

/// Steps of the search; a text of a few pages takes some thousand.
constexpr uint32_t MatchLimit = 500'000;

std::string MessageOf(int error) {
    std::array<unsigned char, 256> text{};
    pcre2_get_error_message(error, text.data(), text.size());
    return reinterpret_cast<const char*>(text.data());
}

uint32_t FlagsOf(int options) {
    uint32_t flags = PCRE2_UTF | PCRE2_UCP;
    if (options & Pattern::MultiLine)
        flags |= PCRE2_MULTILINE;
    if (options & Pattern::SingleLine)
        flags |= PCRE2_DOTALL;
    if (options & Pattern::FreeSpacing)
        flags |= PCRE2_EXTENDED;
    return flags;
}

}  // namespace

Pattern::Pattern(const std::string& expression, int options) {
    const auto compiled = std::make_shared<CompiledPattern>();
    const std::unique_ptr<pcre2_compile_context, decltype(&pcre2_compile_context_free)> context(
        pcre2_compile_context_create(nullptr), &pcre2_compile_context_free);
    pcre2_set_newline(context.get(), PCRE2_NEWLINE_LF);
    int error = 0;
    PCRE2_SIZE place = 0;
    compiled->code =
        pcre2_compile(reinterpret_cast<PCRE2_SPTR>(expression.data()), expression.size(),
                      FlagsOf(options), &error, &place, context.get());
    if (!compiled->code)
        throw std::invalid_argument(fmt::format("the expression \"{}\" is wrong at {}: {}",
                                                expression, place, MessageOf(error)));
    compiled->limits = pcre2_match_context_create(nullptr);
    pcre2_set_match_limit(compiled->limits, MatchLimit);
    compiled_ = compiled;
}

std::optional<Pattern::Match> Pattern::Find(std::string_view text, size_t from) const {
    const std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> data(
        pcre2_match_data_create_from_pattern(compiled_->code, nullptr), &pcre2_match_data_free);
    const uint32_t options = from > 0 ? PCRE2_NO_UTF_CHECK : 0;  // The first search has done it.
    const int count = pcre2_match(compiled_->code, reinterpret_cast<PCRE2_SPTR>(text.data()),
                                  text.size(), from, options, data.get(), compiled_->limits);
    if (count < 0) {
        if (count != PCRE2_ERROR_NOMATCH)
            Engine::Log::Warning("A text stays without its markup: " + MessageOf(count));
        return std::nullopt;
    }
    const PCRE2_SIZE* places = pcre2_get_ovector_pointer(data.get());
    Match match{places[0], places[1], {}};
    const uint32_t groups = pcre2_get_ovector_count(data.get());
    for (uint32_t i = 0; i < groups; ++i) {
        const bool isThere = int(i) < count && places[2 * i] != PCRE2_UNSET;
        match.groups.push_back(isThere
                                   ? text.substr(places[2 * i], places[2 * i + 1] - places[2 * i])
                                   : std::string_view());
    }
    return match;
}

std::string Pattern::Replace(const std::string& text,
                             const std::function<std::string(const Match&)>& replacement) const {
    std::string result;
    size_t done = 0;
    while (const auto match = Find(text, done)) {
        result.append(text, done, match->begin - done);
        result += replacement(*match);
        done = match->end;
        if (match->begin == match->end)
            break;
    }
    return result.append(text, done);
}

}  // namespace Corvane::Markdown
