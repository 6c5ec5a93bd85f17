/*
 * Keeps a fixed table of class names, each with its fields, and answers lookups from it without
 * changing it.
 */
#include "foundation/device/BuildConstants.h"

#include <map>

namespace Corvane {

namespace {

using Fields = std::map<std::string, BuildConstants::Value>;

// Built at the first call, so a static initialiser elsewhere may already ask.
const std::map<std::string, Fields>& Classes() {
    static const std::map<std::string, Fields> classes = {
        {"CorvaneAppIdentifier", {{"appID", std::string("kelvara2")}}},
        // The first one that a device's language begins with is taken.
        {"SupportedLanguages",
         {{"supportedLanguages",
           std::vector<std::string>{"en", "de", "es", "fr", "it", "ja", "ko", "ru", "zh_CN",
                                    "zh_TW", "pt", "hu", "nl"}}}},
    };
    return classes;
}

}  // namespace

bool BuildConstants::HasClass(const std::string& name) {
    return Classes().contains(name);
}

// The pointer leads into the static table, so it stays valid and must not be deleted. The caller
// picks the right alternative: appID holds a string, supportedLanguages a list.
const BuildConstants::Value* BuildConstants::Find(const std::string& className,
                                                  const std::string& field) {
    const auto fields = Classes().find(className);
    if (fields == Classes().end())
        return nullptr;
    const auto value = fields->second.find(field);
    return value == fields->second.end() ? nullptr : &value->second;
}

}  // namespace Corvane
