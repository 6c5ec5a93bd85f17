/*
 * Turns text from reading order into the order on the line, one line at a time. The two tables
 * give each UTF-16 unit its class and bracket data, BidiParagraph works out the order of the
 * indices, and the units are then copied in that order. The shared instance reads its tables from
 * the packaged data.
 */
#include "ui/texts/bidi/BidiConvert.h"

#include <unicode/utf16.h>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "ui/texts/bidi/BidiParagraph.h"

namespace Corvane {

namespace {

constexpr const char* Characters = "unicodesym.txt";
constexpr const char* Brackets = "unicodebra.txt";

std::string ReadPackaged(const std::string& name) {
    auto bytes = Utils::LoadBinaryFromStreamingAssets(Paths::StreamingAssetsPath() + "/" + name);
    if (!bytes)
        throw Engine::IoError(name + " is missing");
    return *std::move(bytes);
}

std::unique_ptr<BidiConvert> Make() {
    return std::make_unique<BidiConvert>(BidiCharmap(Characters, ReadPackaged(Characters)),
                                         BidiBracketMap(Brackets, ReadPackaged(Brackets)));
}

}  // namespace

BidiConvert& BidiConvert::Instance() {
    // Stays empty when Make throws, so the next call tries to read the tables again.
    static auto& instance = Engine::Application::PerRun<std::unique_ptr<BidiConvert>>();
    if (!instance)
        instance = Make();
    return *instance;
}

BidiConvert::BidiConvert(BidiCharmap charmap, BidiBracketMap brackets)
    : charmap_(std::move(charmap)), brackets_(std::move(brackets)) {}

std::string BidiConvert::Convert(const std::string& text) const {
    std::string converted;
    for (size_t begin = 0;;) {
        const size_t end = text.find('\n', begin);
        // For the last line `end` is npos, and substr cuts the too large length at the end of the
        // text. A text that ends with a line break has an empty last line, so the break is kept.
        converted += ConvertParagraph(text.substr(begin, end - begin));
        if (end == std::string::npos)
            return converted;
        converted += '\n';
        begin = end + 1;
    }
}

std::string BidiConvert::ConvertParagraph(const std::string& text) const {
    const std::u16string logical = Engine::Text::ToUtf16(text);
    // The three lists must have one entry for each unit of `logical`, because BidiParagraph uses
    // one index for all of them and Order returns indices into the same text.
    const BidiParagraph paragraph(charmap_.getCodes(logical), brackets_.getBracketTypes(logical),
                                  brackets_.getBracketValues(logical));
    std::u16string visual;
    for (const size_t index : paragraph.Order())
        visual += logical[index];
    // The two halves of a character keep their order.
    for (size_t i = 1; i < visual.size(); ++i)
        if (U16_IS_TRAIL(visual[i - 1]) && U16_IS_LEAD(visual[i])) {
            std::swap(visual[i - 1], visual[i]);
            ++i;
        }
    return Engine::Text::FromUtf16(visual);
}

}  // namespace Corvane
