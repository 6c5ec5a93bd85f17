#include "foundation/texts/TextReaderWrapper.h"

#include "engine/core/Text.h"

TextReaderWrapper::TextReaderWrapper(std::istream& reader)
    : reader_(reader), isEmpty_(TextReaderWrapper::Peek() == End) {}

int TextReaderWrapper::Take() {
    const int next = Peek();
    if (next != End)
        ++taken_;
    return next;
}

int TextReaderWrapper::Peek() {
    if (taken_ < pending_.size())
        return pending_[taken_];
    std::string bytes;
    for (int byte = reader_.get(); byte != std::istream::traits_type::eof(); byte = reader_.get()) {
        bytes += static_cast<char>(byte);
        const int next = reader_.peek();
        const bool continues = next != std::istream::traits_type::eof() && (next & 0xC0) == 0x80;
        if (byte < 0x80 || !continues || bytes.size() == 4)
            break;
    }
    if (bytes.empty())
        return End;
    pending_ = Engine::Text::ToUtf16(bytes);
    taken_ = 0;
    return pending_[0];
}
