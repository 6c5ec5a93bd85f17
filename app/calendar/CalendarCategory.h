#pragma once

#include <memory>
#include <string>

#include "app/calendar/CalendarEventType.h"

namespace Corvane::Kelvara2 {

/// A group of events that people can open: those of one type or about one object.
class CalendarCategory {
public:
    /// By what the document names; null when it names neither a type nor an object.
    static std::shared_ptr<CalendarCategory> Create(const Json& document);

    virtual ~CalendarCategory() = default;

    const std::string& ID() const { return categoryID_; }
    virtual std::string Name() const;
    virtual std::string Description() const;
    /// As `CalendarEventType::IconRect`.
    virtual Engine::Rect IconRect() const { return {}; }
    virtual std::string MediaID() const { return mediaID_; }

protected:
    explicit CalendarCategory(const Json& document);

private:
    std::string categoryID_, name_, description_, mediaID_;
};

/// What it doesn't say itself, its type does.
class CalendarCategoryByType : public CalendarCategory {
public:
    explicit CalendarCategoryByType(const Json& document);

    std::string EventTypeID;  // a GUID
    std::shared_ptr<const CalendarEventType> eventType;

    std::string Name() const override;
    std::string Description() const override;
    Engine::Rect IconRect() const override;
    std::string MediaID() const override;
};

class CalendarCategoryByObject : public CalendarCategory {
public:
    explicit CalendarCategoryByObject(const Json& document);

    std::string ObjectID;  // "6-25544"

    Engine::Rect IconRect() const override;
};

}  // namespace Corvane::Kelvara2
