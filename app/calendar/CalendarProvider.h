#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/calendar/CalendarCategory.h"
#include "app/calendar/CalendarEvent.h"
#include "app/calendar/CalendarFormatter.h"
#include "engine/core/Event.h"
#include "services/engagement/NotificationScript.h"
#include "services/online/CalendarImageProvider.h"

namespace Corvane::Sky {
class IInfoObject;
class SkyObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

class TimePickView;

/// Lists stay as they are: a refresh makes new ones.
using CalendarEvents = std::shared_ptr<const std::vector<std::shared_ptr<CalendarEvent>>>;
using CalendarCategories = std::shared_ptr<const std::vector<std::shared_ptr<CalendarCategory>>>;

struct CalendarDataRequestFinishedEventArgs {
    bool Success = false;  // of all files together
};

/// The calendar: reads its events, types and categories, refreshes them from the server, and
/// answers what screens, the information panel and the scene ask. Main thread.
class CalendarProvider {
public:
    /// Made at the first question, when the sky's catalogue must be filled.
    static CalendarProvider& Instance();
    CalendarProvider();

    ICalendarFormatter& Formatter() { return formatter_; }

    // Questions. Events come in the order of their start; the lists are never null.

    CalendarEvents GetEvents() const { return events_; }
    /// None for null.
    CalendarEvents GetEvents(const CalendarCategory* category) const;
    /// Those with a word that begins with the text, in their own name, their type's or the title of
    /// an object.
    CalendarEvents GetEvents(const std::string& searchText);
    CalendarEvents GetEvents(Sky::IInfoObject& infoObject) const;
    /// About an object first, then by type; both by name. Each has events.
    CalendarCategories GetCategories() const { return categories_; }

    /// The first event that begins at that Julian date or later; the number of events when all
    /// began earlier.
    static int FindIndex(double jd, const CalendarEvents& events);
    /// The same for the present, and for the date that the scene shows.
    static int FindTodayIndex(const CalendarEvents& events);
    static int FindKelvaraNowIndex(const CalendarEvents& events);

    /// By an id such as "2-3": kind and number. Null when it isn't loaded.
    static Sky::SkyObject* GetSkyObjectByObjectId(const std::string& objectId);

    // For the screens

    /// Pictures of events. Who shows a small one says how wide it is.
    const std::shared_ptr<CalendarImageProvider>& ImageProvider() const { return imageProvider_; }
    /// The gallery's id of a record's picture; empty for none.
    static std::string ImageIdOf(const std::string& mediaId);
    /// Who shows an event in the scene.
    std::function<void(std::shared_ptr<CalendarEvent>)> OnShowEvent;
    void ShowEvent(const std::shared_ptr<CalendarEvent>& event) const;
    /// They would all be the category's own.
    static bool AreCategoryEventIconsHidden(const CalendarCategory& category);
    /// There is nothing to see, or an exhibit doesn't show it.
    static bool IsViewEventButtonHidden(CalendarEvent& event);
    /// Turns the drums to the date that the scene shows.
    static void UpdateTimePicker(TimePickView& timePickView);

    // Refresh

    using Completion = std::function<void(bool success)>;

    Engine::Event<CalendarProvider&> DataRequested;
    Engine::Event<CalendarProvider&, const CalendarDataRequestFinishedEventArgs&>
        DataRequestFinished;
    /// Asks the server for newer files. The answer comes in a later frame, and once.
    void UpdateData(Completion completion = {});

    // Notices in the morning

    /// In the payload of each notice: the id of its event.
    static constexpr const char* CalendarEventIDKey = "KLV2_CalendarEventID";
    /// For the next 30 days at most one a day, at 10:00, about the first event that comes after it.
    std::vector<LocalNotification> PlanNotifications() const;
    static std::string AlertBody(CalendarEvent& event);
    /// Plans them anew, or takes all of them back.
    void UpdateCalendarNotifications(bool on) const;

private:
    /// What one of the three files holds.
    struct Records {
        std::vector<std::shared_ptr<CalendarEventType>> types;
        std::vector<std::shared_ptr<CalendarEvent>> events;
        std::vector<std::shared_ptr<CalendarCategory>> categories;
    };
    struct File {
        const char* name;
        const char* documents;  // the query for them, where the server is a database
        void (*read)(const Json& document, Records& records);  // any thread
        void (CalendarProvider::*load)(Records records);
        bool isLoading = false;
        std::vector<Completion> waiting{};

        Records Read(const std::string& text) const;
        /// What a server brought, or else the packaged copy; nothing when both are missing.
        Records ReadKept() const;
    };

    void LoadEventTypes(Records records);
    void LoadEvents(Records records);
    void LoadCategories(Records records);
    /// Null when it isn't known.
    std::shared_ptr<const CalendarEventType> TypeOf(const std::string& guid) const;
    static bool ShouldAddEvent(CalendarEvent& event);

    void Request(File& file, Completion completion);
    void TakeOver(const File& file, Records records);
    void Finish(File& file, bool success);

    CalendarFormatter formatter_;
    std::shared_ptr<CalendarImageProvider> imageProvider_;
    std::map<std::string, std::shared_ptr<const CalendarEventType>, std::less<>> eventTypes_;
    CalendarEvents events_;
    CalendarCategories categories_;

    struct Search {
        std::string text;
        CalendarEvents result;
    };
    std::optional<Search> lastSearch_;

    std::string serverUrl_;  // empty: there is no server
    bool isDatabase_;
    File eventsFile_, eventTypesFile_, categoriesFile_;
};

}  // namespace Corvane::Kelvara2
