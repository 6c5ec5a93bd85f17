#include "foundation/texts/StringReaderWrapper.h"

#include "engine/core/Text.h"

StringReaderWrapper::StringReaderWrapper(std::string_view text)
    : text_(Engine::Text::ToUtf16(text)) {}
