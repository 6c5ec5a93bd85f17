#pragma once

#include <functional>
#include <map>
#include <string>
#include <variant>
#include <vector>

#include "foundation/threads/Singleton.h"

namespace Corvane {

/// The program's objects in the search of the device. There is no such index here: everything ends
/// at once, with the answer false. Nothing in this program asks it. Main thread.
class Spotlight : public Singleton<Spotlight> {
    ENGINE_CLASS(Spotlight)
public:
    /// One text, or one for each language.
    using LocalizedAttribute = std::variant<std::string, std::map<std::string, std::string>>;

    struct Item {
        std::string Identifier;
        std::string Domain = DefaultDomain();
        LocalizedAttribute name, description;
        std::vector<LocalizedAttribute> alternateNames, keywords;
        std::string thumbnailPath;

        /// "com.corvane.kelvara2.searchobjects"
        static std::string DefaultDomain();
    };

    /// Whether it worked.
    using Completion = std::function<void(bool status)>;

    static bool IsIndexingAvailable() { return false; }
    bool CheckAvailability(const Completion& completion);
    void IndexItems(const std::vector<Item>& items, const Completion& completion);
    void DeleteItems(const std::vector<std::string>& identifiers, const Completion& completion);
    void DeleteAllItems(const Completion& completion);
};

}  // namespace Corvane
