/*
 * Turns the pair into text; both overloads end in the shared TupleText.
 */
#include "foundation/numbers/Vector2I.h"

#include "foundation/texts/TupleText.h"

namespace Corvane::MathLib {

std::string Vector2I::ToString() const {
    return ToString("");
}

std::string Vector2I::ToString(const std::string& format) const {
    return TupleText(format, x, y);
}

}  // namespace Corvane::MathLib
