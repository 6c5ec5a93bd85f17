#pragma once

#include <litehtml/litehtml.h>

#include <memory>
#include <stdexcept>
#include <string_view>

/// The elements of a web page. A few hundred bytes of a stranger can ask for hours of work or for
/// all memory: elements refuse that. Main thread.
namespace Engine::PageElements {

struct TooMuch : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Of this thread, however busy the machine is.
double WorkedSeconds();

/// While it lives, elements work a few seconds at most; then they throw `TooMuch`, and their
/// document is of no use any more.
class Patience {
public:
    Patience();
    ~Patience();
    Patience(const Patience&) = delete;
    Patience& operator=(const Patience&) = delete;
};

/// Throws when the patience is at its end.
void CheckPatience();

/// Throws when tables lie in one another too deeply, also those that only style sheets make: each
/// is laid out more than once.
void CheckTables(const litehtml::element& page);

/// Null for those that litehtml makes as well itself.
std::shared_ptr<litehtml::element> Make(std::string_view tag,
                                        const std::shared_ptr<litehtml::document>& document);

}  // namespace Engine::PageElements
