#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/calendar/CalendarEventType.h"
#include "app/calendar/IShownEvent.h"

namespace Corvane::Kelvara2 {

/// One event of the calendar, as its file tells it. Main thread, but for the constructor.
class CalendarEvent : public IShownEvent {
public:
    /// What is missing is logged and stays empty; the start is then 0. Throws a FormatError for a
    /// start that no calendar can name.
    explicit CalendarEvent(const Json& document);

    /// Null for a type that isn't known.
    std::shared_ptr<const CalendarEventType> TypeOfEvent;

    const std::string& EventID() const { return eventID_; }
    std::string Name() const;
    bool HasName() const { return !name_.empty(); }
    /// Its own, or that of its type.
    std::string Description() const;
    const std::string& MediaID() const;
    /// The GUID of its type, "Custom" when the file names none.
    const std::string& TypeID() const { return typeID_; }
    /// By its type; `Custom` for one that isn't known.
    EventType Kind() const;
    const std::string& SelectedObjectID() const { return selectedObjectID_; }
    const std::vector<std::string>& Objects() const { return objectIDs_; }
    bool HasObjectID(const std::string& id) const;
    Engine::Rect IconRect() const;

    // IShownEvent

    /// Looked up anew each time: objects come and go.
    Sky::SkyObject* SelectedObject() override;
    std::optional<double> StartDate() override { return startJD_; }
    std::optional<double> FinishJD() override { return finishJD_; }
    std::vector<std::string> ObjectIDs() override { return objectIDs_; }
    bool IsOfType(EventType kind) override;

    /// Julian date; 0 when the file has none.
    double Start() const { return startJD_; }
    /// Known by its day (UTC) alone, such as a birthday: the start is noon then.
    bool IsWholeDay() const;

private:
    void ReadDates(const Json& data);
    /// With names and figures in their places; none when an object isn't there.
    std::optional<std::string> Fill(std::string text) const;

    std::string eventID_, name_, description_, url_, mediaID_, typeID_;
    double startJD_ = 0;
    std::optional<double> finishJD_;
    std::vector<std::string> objectIDs_;
    std::string selectedObjectID_;
    std::vector<double> values_;
    mutable std::string shownName_;  // empty until all of its objects were there
};

}  // namespace Corvane::Kelvara2
