#include "services/engagement/LocalNotification.h"

#include "engine/core/Errors.h"
#include "foundation/texts/JsonMembers.h"
#include "services/engagement/NotificationEventArgs.h"

namespace Corvane {

using Engine::DateTime;
using Engine::FormatError;

namespace {

DateTime ReadDate(const Json& element, const std::function<DateTime(double)>& convertJd) {
    const Json* jd = MemberOf(element, "jd");
    if (jd && jd->is_number_float()) {
        if (!convertJd)
            throw FormatError("a Julian date, which nobody can convert yet");
        return convertJd(jd->get<double>());
    }
    const Json* ticks = MemberOf(element, "fireDateTicks");
    if (!ticks || !ticks->is_number_integer())
        throw FormatError("expected a date in jd or fireDateTicks");
    return DateTime::FromTicks(ticks->get<int64_t>(), Engine::DateTimeKind::Utc);
}

}  // namespace

LocalNotification LocalNotification::FromJson(const Json& element,
                                              const std::function<DateTime(double)>& convertJd) {
    const Json* id = MemberOf(element, "id");
    if (!id || !id->is_number_integer())
        throw FormatError("expected a number id");
    LocalNotification notification;
    notification.Id = id->get<int>();
    notification.AlertBody = TextOrEmpty(element, "alertBody");
    if (notification.AlertBody.empty())
        throw FormatError("expected a text alertBody");
    notification.FireDate = ReadDate(element, convertJd);
    notification.Title = TextOrEmpty(element, "title");
    const Json payload = NotificationEventArgs::FromText(TextOrEmpty(element, "userInfoJson")).dict;
    for (const auto& [name, value] : payload.items())
        notification.UserInfo[name] = value.is_string() ? value.get<std::string>() : value.dump();
    return notification;
}

Json LocalNotification::ToJson() const {
    return {{"id", Id},
            {"fireDateTicks", FireDate.Ticks()},
            {"alertBody", AlertBody},
            {"title", Title},
            {"userInfoJson", UserInfoJson()}};
}

std::string LocalNotification::UserInfoJson() const {
    return NotificationEventArgs::FromValues(UserInfo.empty() ? Json::object() : Json(UserInfo))
        .Json;
}

}  // namespace Corvane
