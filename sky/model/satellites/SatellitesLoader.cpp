/*
 * Turns a prefix search into a key range for the server and hands the parsed answer, or null, to
 * one callback. The two delegates given to SendRequest divide the outcomes between them.
 */
#include "sky/model/satellites/SatellitesLoader.h"

#include <fmt/format.h>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Settings.h"
#include "resources/net/UriHelper.h"

namespace Corvane::Sky::Network {

std::string SatellitesLoader::SearchUrl(const std::string& findText, int limit, int skip) {
    // All keys that begin with the text lie before the text with its last character raised by one.
    const std::string from = Engine::Culture::Current().ToUpper(findText);
    // For "iss" the range runs from "ISS" to "IST". Raising a UTF-16 unit keeps the text valid
    // where raising the last UTF-8 byte could break a character.
    std::u16string to = Engine::Text::ToUtf16(from);
    ++to.back();
    const auto value = [](const std::string& text) {
        return UriHelper::UrlEncoded(Json(text).dump());
    };
    return fmt::format("{}/-/search?start_key={}&end_key={}&include_docs=true&limit={}&skip={}",
                       Engine::Settings::Text("SatellitesSearchServerURL"), value(from),
                       value(Engine::Text::FromUtf16(to)), limit, skip);
}

Engine::Routine SatellitesLoader::FindSatellites(const std::string& findText, int limit, int skip,
                                                 Answer completion) {
    // Only a failure is reported here; a message that arrived is left to `parse`, which calls
    // `completion` itself.
    const auto complete = [completion](RequestStatus status, const Details&) {
        if (status == RequestStatus::Failed)
            completion(nullptr);
    };
    const auto parse = [completion](const std::string& message, const CompleteDelegate&) {
        Json answer;
        try {
            answer = Engine::ParseJson(message);
        } catch (const Engine::FormatError& error) {
            Engine::Log::Exception("SatellitesLoader", error);
        }
        // After a parse error `answer` is still JSON null, so a null pointer goes out. Otherwise
        // it points to a local: the receiver must copy what it keeps.
        completion(answer.is_object() ? &answer : nullptr);
    };
    return SendRequest(SearchUrl(findText, limit, skip), "", complete, parse);
}

}  // namespace Corvane::Sky::Network
