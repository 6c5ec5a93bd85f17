#include "app/calendar/CalendarProvider.h"

#include <algorithm>
#include <charconv>
#include <tuple>
#include <unordered_map>
#include <unordered_set>

#include "app/calendar/CalendarDocuments.h"
#include "app/core/state/LockObjectManager.h"
#include "app/core/time/TimePickView.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/core/Json.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Paths.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/net/Document.h"
#include "sky/model/IInfoObject.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyObject.h"
#include "sky/model/TimeManager.h"
#include "ui/menu_search_text/Localization.h"

namespace Corvane::Kelvara2 {

namespace {

std::string CalendarDir() {
    return Paths::TemporaryCachePath() + "/Calendar/";
}

std::string LocalCalendarDir() {
    return Paths::StreamingAssetsPath() + "/calendar/";
}

/// What a server brought, or else the packaged copy; an empty value when both are missing.
Json LoadCalendarJSON(const std::string& name) {
    const std::string cached = CalendarDir() + name;
    if (auto file = Network::ReadDocument(cached, CalendarDocuments::Parse))
        return *std::move(file);
    Utils::DeleteFileSafe(cached);  // By its date the server would think that it is still good.
    return Network::ReadDocument(LocalCalendarDir() + name, CalendarDocuments::Parse)
        .value_or(Json());
}

std::string TypeIdOf(const std::string& guid) {
    return std::string(CalendarEventType::Prefix) + guid;
}

using EventTest = std::function<bool(const std::shared_ptr<CalendarEvent>&)>;

EventTest IsIn(const CalendarCategory* category) {
    const auto* byType = dynamic_cast<const CalendarCategoryByType*>(category);
    const auto* byObject = dynamic_cast<const CalendarCategoryByObject*>(category);
    return [=](const auto& event) {
        if (byType)
            return byType->eventType && event->TypeID() == byType->EventTypeID;
        return byObject && event->HasObjectID(byObject->ObjectID);
    };
}

template <class T>
auto List(std::vector<std::shared_ptr<T>> records) {
    return std::make_shared<const std::vector<std::shared_ptr<T>>>(std::move(records));
}

CalendarEvents Select(const CalendarEvents& from, const EventTest& isWanted) {
    std::vector<std::shared_ptr<CalendarEvent>> selected;
    std::ranges::copy_if(*from, std::back_inserter(selected), isWanted);
    return List(std::move(selected));
}

std::string ServerUrl() {
    const std::string server = Paths::ServerURL();
    return server.empty() ? server : server + "/calendars/Kelvara2/v6/";
}

}  // namespace

CalendarProvider& CalendarProvider::Instance() {
    return Engine::Application::Shared<CalendarProvider>();
}

CalendarProvider::CalendarProvider()
    : serverUrl_(ServerUrl()),
      isDatabase_(serverUrl_.find("couchdb") != std::string::npos),
      eventsFile_{"events.txt", "event", &CalendarProvider::LoadEvents},
      eventTypesFile_{"eventTypes.txt", "eventType", &CalendarProvider::LoadEventTypes},
      categoriesFile_{"categories.txt", "category", &CalendarProvider::LoadCategories} {
    Paths::InitEngineApplicationPaths();
    // Events need their types, and a category stays only when it has events.
    for (const File& file : {eventTypesFile_, eventsFile_, categoriesFile_})
        (this->*file.load)(LoadCalendarJSON(file.name));
}

// --- Reading ---

void CalendarProvider::LoadEventTypes(const Json& file) {
    eventTypes_.clear();
    CalendarDocuments::ForEach(file, eventTypesFile_.name, [&](const Json& document) {
        auto type = std::make_shared<const CalendarEventType>(document);
        eventTypes_[type->ID()] = type;
    });
}

void CalendarProvider::LoadEvents(const Json& file) {
    std::vector<std::shared_ptr<CalendarEvent>> events;
    CalendarDocuments::ForEach(file, eventsFile_.name, [&](const Json& document) {
        auto event = std::make_shared<CalendarEvent>(document);
        if (const auto type = eventTypes_.find(TypeIdOf(event->TypeID()));
            type != eventTypes_.end())
            event->TypeOfEvent = type->second;
        if (ShouldAddEvent(*event))
            events.push_back(std::move(event));
    });
    std::ranges::stable_sort(events, {}, [](const auto& event) { return event->Start(); });
    events_ = List(std::move(events));
    lastSearch_.reset();
}

bool CalendarProvider::ShouldAddEvent(CalendarEvent& event) {
    const EventType* kind = CalendarEventType::TypeByID(TypeIdOf(event.TypeID()));
    if (!event.HasName() || event.MediaID().empty() || !kind)
        return false;
    if (*kind == EventType::Occultation || *kind == EventType::MeteorShower)
        return false;
    const auto isStar = [](const std::string& id) { return id.starts_with("1-"); };
    return *kind != EventType::Conjunction || std::ranges::none_of(event.Objects(), isStar);
}

void CalendarProvider::LoadCategories(const Json& file) {
    std::vector<std::shared_ptr<CalendarCategory>> categories;
    CalendarDocuments::ForEach(file, categoriesFile_.name, [&](const Json& document) {
        auto category = CalendarCategory::Create(document);
        if (auto* byType = dynamic_cast<CalendarCategoryByType*>(category.get()))
            if (const auto type = eventTypes_.find(TypeIdOf(byType->EventTypeID));
                type != eventTypes_.end())
                byType->eventType = type->second;
        if (category && std::ranges::any_of(*events_, IsIn(category.get())))
            categories.push_back(std::move(category));
    });
    const Engine::Culture& culture = Localization::RegionCultureInfo();
    std::ranges::stable_sort(categories, [&](const auto& a, const auto& b) {
        const auto isByType = [](const auto& category) {
            return dynamic_cast<const CalendarCategoryByType*>(category.get()) != nullptr;
        };
        if (isByType(a) != isByType(b))
            return isByType(b);
        return culture.Compare(a->Name(), b->Name()) < 0;
    });
    categories_ = List(std::move(categories));
}

// --- Questions ---

CalendarEvents CalendarProvider::GetEvents(const CalendarCategory* category) const {
    return Select(events_, IsIn(category));
}

CalendarEvents CalendarProvider::GetEvents(Sky::IInfoObject& infoObject) const {
    const auto* object = dynamic_cast<const Sky::SkyObject*>(&infoObject);
    const std::string id =
        object ? std::to_string(static_cast<int>(object->type())) + "-" + std::to_string(object->id)
               : "";
    return Select(events_, [&](const auto& event) { return event->HasObjectID(id); });
}

CalendarEvents CalendarProvider::GetEvents(const std::string& searchText) {
    const bool isLonger = lastSearch_ && searchText.starts_with(lastSearch_->text);
    // Thousands of events share a few hundred names and objects.
    std::unordered_map<std::string, bool> names, objects;
    const auto hasWord = [&](const std::string& name) {
        const auto [known, isNew] = names.try_emplace(name);
        if (isNew)
            known->second = Utils::SearchFunction(name, searchText);
        return known->second;
    };
    const auto isNamedSo = [&](const std::string& id) {
        const auto [known, isNew] = objects.try_emplace(id);
        if (isNew)
            if (Sky::SkyObject* object = GetSkyObjectByObjectId(id))
                known->second = hasWord(object->Title());
        return known->second;
    };
    const CalendarEvents found =
        Select(isLonger ? lastSearch_->result : events_, [&](const auto& event) {
            return hasWord(formatter_.FormatName(*event)) ||
                   (event->TypeOfEvent && hasWord(event->TypeOfEvent->Name())) ||
                   std::ranges::any_of(event->Objects(), isNamedSo);
        });
    lastSearch_ = {searchText, found};
    return found;
}

int CalendarProvider::FindIndex(double jd, const CalendarEvents& events) {
    if (!events)
        return 0;
    const auto next =
        std::ranges::lower_bound(*events, jd, {}, [](const auto& event) { return event->Start(); });
    return static_cast<int>(next - events->begin());
}

int CalendarProvider::FindTodayIndex(const CalendarEvents& events) {
    return FindIndex(TimeUtils::GetNowJD(), events);
}

int CalendarProvider::FindKelvaraNowIndex(const CalendarEvents& events) {
    return FindIndex(Sky::ShownJD(), events);
}

Sky::SkyObject* CalendarProvider::GetSkyObjectByObjectId(const std::string& objectId) {
    std::vector<int> numbers;
    const char *at = objectId.data(), *const end = at + objectId.size();
    while (at != end) {
        if (*at == '-') {
            ++at;
            continue;
        }
        const char* const next = std::find(at, end, '-');
        const auto [last, error] = std::from_chars(at, next, numbers.emplace_back());
        if (error != std::errc() || last != next)
            return nullptr;
        at = next;
    }
    if (numbers.size() != 2)
        return nullptr;
    const auto& map = Sky::Objects::Instance().map;
    const auto kind = map.find(static_cast<Sky::SkyObjectType>(numbers[0]));
    if (kind == map.end())
        return nullptr;
    const auto object = std::ranges::find(kind->second, numbers[1], &Sky::SkyObject::id);
    return object == kind->second.end() ? nullptr : *object;
}

// --- For the screens ---

std::shared_ptr<Interface::IPictureProvider> CalendarProvider::ImageProvider(float /*thumbWidth*/) {
    return nullptr;
}

std::string CalendarProvider::ImageIdOf(const std::string& mediaId) {
    return mediaId.empty() ? "" : "medium_2_" + mediaId;
}

void CalendarProvider::ShowEvent(const std::shared_ptr<CalendarEvent>& event) const {
    if (!OnShowEvent)
        return;
    LaterServices::Current().LogEvent("Calendar", "Show Event", event->Name(), false);
    OnShowEvent(event);
}

bool CalendarProvider::AreCategoryEventIconsHidden(const CalendarCategory& category) {
    return dynamic_cast<const CalendarCategoryByType*>(&category) != nullptr;
}

bool CalendarProvider::IsViewEventButtonHidden(CalendarEvent& event) {
    Sky::SkyObject* object = event.SelectedObject();
    return !object || event.IsOfType(EventType::NewPhotoReleased) ||
           !LockObjectManager::IsObjectAvailable(object);
}

void CalendarProvider::UpdateTimePicker(TimePickView& timePickView) {
    timePickView.timePicker->SetTime(TimeStruct(Sky::ShownJD()));
}

// --- Refresh ---

void CalendarProvider::UpdateData(Completion completion) {
    DataRequested.Raise(*this);
    Dispatcher::Add([this, completion = std::move(completion)] {
        struct Answers {
            int missing = 3;
            bool success = true;
        };
        const auto join = [this, completion, answers = std::make_shared<Answers>()](bool success) {
            answers->success = answers->success && success;
            if (--answers->missing > 0)
                return;
            DataRequestFinished.Raise(*this, {answers->success});
            if (completion)
                completion(answers->success);
        };
        for (File* file : {&eventsFile_, &eventTypesFile_, &categoriesFile_})
            Request(*file, join);
    });
}

void CalendarProvider::Request(File& file, Completion completion) {
    if (serverUrl_.empty())
        return completion(false);
    file.waiting.push_back(std::move(completion));
    if (std::exchange(file.isLoading, true))
        return;
    const std::string query = fmt::format(
        "_all_docs?start_key=%22{0}_2%22&end_key=%22{0}_3%22&include_docs=true", file.documents);
    Network::DownloadFile::Params parameters;
    parameters.DateCheck = parameters.EtagCheck = !isDatabase_;
    Network::LoadDocument(
        serverUrl_ + (isDatabase_ ? query : file.name), CalendarDir() + file.name,
        CalendarDocuments::Parse,
        [this, &file](Network::DownloadFile::DownloadStatus status, std::optional<Json> document) {
            using Network::DownloadFile::DownloadStatus;
            if (status == DownloadStatus::Complete && document)
                (this->*file.load)(*document);
            Finish(file,
                   status == DownloadStatus::Complete || status == DownloadStatus::NotModified);
        },
        std::move(parameters));
}

void CalendarProvider::Finish(File& file, bool success) {
    file.isLoading = false;
    for (const Completion& completion : std::exchange(file.waiting, {}))
        completion(success);
}

}  // namespace Corvane::Kelvara2
