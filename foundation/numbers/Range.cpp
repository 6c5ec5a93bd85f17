/*
 * Writes a range as text from its two bounds in the current culture's number format, for double
 * and float.
 */
#include "foundation/numbers/Range.h"

#include "engine/culture/Culture.h"

namespace Corvane {

template <class T>
std::string Range<T>::ToString() const {
    const Engine::Culture culture = Engine::Culture::Current();
    return "(" + culture.FormatNumber(Low()) + " ; " + culture.FormatNumber(High()) + ")";
}

template class Range<double>;
template class Range<float>;

}  // namespace Corvane
