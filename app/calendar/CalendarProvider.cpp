/*
 * Keeps three linked lists in memory, types, events and categories, and answers questions by
 * filtering the events. Each list is loaded from a kept file at construction and can be replaced
 * by a refresh; loading resolves records against the lists loaded before it, so the order matters.
 * Each load builds a new list behind a shared pointer, and callers that hold an earlier one keep
 * it unchanged. A refresh passes from UpdateData through Request, TakeOver and Finish for each
 * file, and the three answers are joined into one.
 */
#include "app/calendar/CalendarProvider.h"

#include <algorithm>
#include <charconv>
#include <unordered_map>

#include "app/calendar/CalendarDocuments.h"
#include "app/core/state/LockObjectManager.h"
#include "app/core/state/States.h"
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
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

namespace {

std::string CalendarDir() {
    return Paths::TemporaryCachePath() + "/Calendar/";
}

std::string LocalCalendarDir() {
    return Paths::StreamingAssetsPath() + "/calendar/";
}

// List is a pointer to one of the vectors in Records; the record's class is deduced from it, so
// one template serves both events and types.
template <auto List, class Records>
void ReadRecord(const Json& document, Records& records) {
    auto& list = records.*List;
    using Record = typename std::remove_reference_t<decltype(list)>::value_type::element_type;
    list.push_back(std::make_shared<Record>(document));
}

// The keys of eventTypes_ carry the prefix, while events and categories name their type without
// it, so lookups must go through here.
std::string TypeIdOf(const std::string& guid) {
    return std::string(CalendarEventType::Prefix) + guid;
}

using EventTest = std::function<bool(const std::shared_ptr<CalendarEvent>&)>;

// The casts are done once, not for each event. A null category fails both and matches nothing, as
// does a category by type whose eventType is unresolved. The test holds raw pointers, so the
// category must outlive it.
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

// Copies pointers, not events, and keeps their order, so a selection from a sorted list can go to
// FindIndex as it is.
CalendarEvents Select(const CalendarEvents& from, const EventTest& isWanted) {
    std::vector<std::shared_ptr<CalendarEvent>> selected;
    std::ranges::copy_if(*from, std::back_inserter(selected), isWanted);
    return List(std::move(selected));
}

// Empty must stay empty, because Request takes that as the sign that there is no server.
std::string ServerUrl() {
    const std::string server = Paths::ServerURL();
    return server.empty() ? server : server + "/calendars/Kelvara2/v6/";
}

}  // namespace

CalendarProvider& CalendarProvider::Instance() {
    return Engine::Application::Shared<CalendarProvider>();
}

// Members are initialised in the order of their declaration, so serverUrl_ is ready when
// isDatabase_ searches it. Moving them in the header would break that.
CalendarProvider::CalendarProvider()
    : imageProvider_(
          std::make_shared<CalendarImageProvider>(Service::Gallery::GalleryProvider::Instance())),
      serverUrl_(ServerUrl()),
      isDatabase_(serverUrl_.find("couchdb") != std::string::npos),
      eventsFile_{"events.txt", "event", ReadRecord<&Records::events>,
                  &CalendarProvider::LoadEvents},
      eventTypesFile_{"eventTypes.txt", "eventType", ReadRecord<&Records::types>,
                      &CalendarProvider::LoadEventTypes},
      categoriesFile_{"categories.txt", "category",
                      [](const Json& document, Records& records) {
                          // Create can give nothing for a record. Such a record is left out here,
                          // since the loops in LoadCategories use every pointer without a test.
                          if (auto category = CalendarCategory::Create(document))
                              records.categories.push_back(std::move(category));
                      },
                      &CalendarProvider::LoadCategories} {
    Paths::InitEngineApplicationPaths();
    // Events need their types, and a category stays only when it has events.
    for (const File* file : {&eventTypesFile_, &eventsFile_, &categoriesFile_})
        (this->*file->load)(file->ReadKept());
    UpdateCalendarNotifications(States::isCalendarNotificationOn);
}

// --- Reading ---

CalendarProvider::Records CalendarProvider::File::Read(const std::string& text) const {
    // Works only on its own Records and touches no list of the provider, so it can run away from
    // the main thread.
    Records records;
    CalendarDocuments::Read(text, name, [&](const Json& document) { read(document, records); });
    return records;
}

CalendarProvider::Records CalendarProvider::File::ReadKept() const {
    const auto readText = [this](const std::string& text) { return Read(text); };
    const std::string cached = CalendarDir() + name;
    if (auto records = Network::ReadDocument(cached, readText))
        return *std::move(records);
    Utils::DeleteFileSafe(cached);  // By its date the server would think that it is still good.
    // With neither file the lists come back empty, but they are still loaded; that is what makes
    // events_ and categories_ non-null after construction.
    return Network::ReadDocument(LocalCalendarDir() + name, readText).value_or(Records());
}

// Where two types share an ID, the later one in the file wins.
void CalendarProvider::LoadEventTypes(Records records) {
    eventTypes_.clear();
    for (auto& type : records.types)
        eventTypes_[type->ID()] = type;
}

void CalendarProvider::LoadEvents(Records records) {
    std::vector<std::shared_ptr<CalendarEvent>>& events = records.events;
    // The types must be loaded by now. An event of an unknown type gets null here and may still be
    // kept, because ShouldAddEvent doesn't look at TypeOfEvent; readers of that field must test
    // it.
    for (const auto& event : events)
        event->TypeOfEvent = TypeOf(event->TypeID());
    std::erase_if(events, [](const auto& event) { return !ShouldAddEvent(*event); });
    // FindIndex searches by halves and relies on this order. Events with the same start stay as
    // they were in the file.
    std::ranges::stable_sort(events, {}, [](const auto& event) { return event->Start(); });
    events_ = List(std::move(events));
    // The kept result was picked from the former list; a longer search text would otherwise go on
    // filtering those old events.
    lastSearch_.reset();
}

bool CalendarProvider::ShouldAddEvent(CalendarEvent& event) {
    const EventType* kind = CalendarEventType::TypeByID(TypeIdOf(event.TypeID()));
    if (!event.HasName() || event.MediaID().empty() || !kind)
        return false;
    if (*kind == EventType::Occultation || *kind == EventType::MeteorShower)
        return false;
    // The hyphen belongs to the test: "1-5" matches, but "12-5" doesn't. One such object is enough
    // to drop a conjunction.
    const auto isStar = [](const std::string& id) { return id.starts_with("1-"); };
    return *kind != EventType::Conjunction || std::ranges::none_of(event.Objects(), isStar);
}

std::shared_ptr<const CalendarEventType> CalendarProvider::TypeOf(const std::string& guid) const {
    const auto type = eventTypes_.find(TypeIdOf(guid));
    return type == eventTypes_.end() ? nullptr : type->second;
}

void CalendarProvider::LoadCategories(Records records) {
    std::vector<std::shared_ptr<CalendarCategory>>& categories = records.categories;
    // This has to come before the erasing below, since IsIn rejects a category by type that has no
    // eventType, and all of those would go.
    for (const auto& category : categories)
        if (auto* byType = dynamic_cast<CalendarCategoryByType*>(category.get()))
            byType->eventType = TypeOf(byType->EventTypeID);
    std::erase_if(categories, [this](const auto& category) {
        return std::ranges::none_of(*events_, IsIn(category.get()));
    });
    const Engine::Culture& culture = Localization::RegionCultureInfo();
    std::ranges::stable_sort(categories, [&](const auto& a, const auto& b) {
        const auto isByType = [](const auto& category) {
            return dynamic_cast<const CalendarCategoryByType*>(category.get()) != nullptr;
        };
        // True when only b is by type, which puts a category about an object first. With a and b
        // swapped it gives false, so the order is consistent; names decide only within one kind.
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
    // The same form that GetSkyObjectByObjectId takes apart: kind 2 and number 3 make "2-3".
    const std::string id =
        object ? std::to_string(static_cast<int>(object->type())) + "-" + std::to_string(object->id)
               : "";
    return Select(events_, [&](const auto& event) { return event->HasObjectID(id); });
}

CalendarEvents CalendarProvider::GetEvents(const std::string& searchText) {
    // Whoever types "ma" and then "mar" gets the second search from the first one's result, as a
    // name that matches the longer text also matches the shorter. A text that doesn't continue the
    // last one starts from all events again.
    const bool isLonger = lastSearch_ && searchText.starts_with(lastSearch_->text);
    // Thousands of events share a few hundred names and objects.
    std::unordered_map<std::string, bool> names, objects;
    const auto hasWord = [&](const std::string& name) {
        // try_emplace puts false in for a new name, and the search replaces it once; later events
        // with that name take the stored answer. The maps live for one call because the answers
        // hold only for this text.
        const auto [known, isNew] = names.try_emplace(name);
        if (isNew)
            known->second = Utils::SearchFunction(name, searchText);
        return known->second;
    };
    const auto isNamedSo = [&](const std::string& id) {
        // An id without a loaded object keeps the false that was put in, so it isn't looked up
        // again in this search.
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
    // With starts at 10, 20 and 30, a date of 20 gives 1, 20.5 gives 2, and 31 gives 3, which is
    // past the last event. Callers must check for that before they use it as an index.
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

// Splits at hyphens and wants exactly two whole numbers: "2-3" gives 2 and 3, while "2", "2-3-4"
// and "2-x" give null. Hyphens only separate, so "2--3" reads like "2-3" and no number is
// negative.
Sky::SkyObject* CalendarProvider::GetSkyObjectByObjectId(const std::string& objectId) {
    std::vector<int> numbers;
    const char *at = objectId.data(), *const end = at + objectId.size();
    while (at != end) {
        if (*at == '-') {
            ++at;
            continue;
        }
        const char* const next = std::find(at, end, '-');
        // emplace_back adds a zero and returns a reference to it, which from_chars fills. A number
        // too large for int gives an error; one with other characters behind it stops short of
        // next.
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
    // Goes through the objects of that kind one by one, which is why a search remembers its
    // answers by id.
    const auto object = std::ranges::find(kind->second, numbers[1], &Sky::SkyObject::id);
    return object == kind->second.end() ? nullptr : *object;
}

// --- For the screens ---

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
    // Deferred, so that completion never runs inside this call, even when Request answers at once
    // for want of a server.
    Dispatcher::Add([this, completion = std::move(completion)] {
        struct Answers {
            // Must equal the number of files in the loop below, or the end is announced too early
            // or not at all.
            int missing = 3;
            bool success = true;
        };
        // The copies given to the three requests share one Answers. With the answers true, false,
        // true, the first two only count down, and the third reports false once: to the event's
        // listeners first, then to completion.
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
    // Queued before the test, so a request made during a running download shares its answer
    // instead of starting another.
    file.waiting.push_back(std::move(completion));
    if (std::exchange(file.isLoading, true))
        return;
    // %22 is an encoded quotation mark. For "event" this asks for the documents whose keys run
    // from "event_2" to "event_3", with their contents.
    const std::string query = fmt::format(
        "_all_docs?start_key=%22{0}_2%22&end_key=%22{0}_3%22&include_docs=true", file.documents);
    Network::DownloadFile::Params parameters;
    parameters.DateCheck = parameters.EtagCheck = !isDatabase_;
    Network::LoadDocument(
        serverUrl_ + (isDatabase_ ? query : file.name), CalendarDir() + file.name,
        // On another thread, which may outlive this provider.
        [copy = File{file.name, file.documents, file.read, file.load}](const std::string& text) {
            return copy.Read(text);
        },
        [this, &file](Network::DownloadFile::DownloadStatus status,
                      std::optional<Records> records) {
            using Network::DownloadFile::DownloadStatus;
            // The lists change only when a complete download could also be read. After NotModified
            // the present ones stay, and that counts as success too.
            if (status == DownloadStatus::Complete && records)
                TakeOver(file, *std::move(records));
            // Comes after TakeOver, so those who wait find the new lists when they are called.
            Finish(file,
                   status == DownloadStatus::Complete || status == DownloadStatus::NotModified);
        },
        std::move(parameters));
}

void CalendarProvider::TakeOver(const File& file, Records records) {
    (this->*file.load)(std::move(records));
    // The notices are planned from events, so the other two files don't touch them.
    if (&file == &eventsFile_ && !isDatabase_)
        UpdateCalendarNotifications(States::isCalendarNotificationOn);
}

void CalendarProvider::Finish(File& file, bool success) {
    // The flag is cleared and the queue emptied before anyone is called. A completion may thus ask
    // for the same file again: that starts a new download and doesn't alter the vector this loop
    // goes through.
    file.isLoading = false;
    for (const Completion& completion : std::exchange(file.waiting, {}))
        completion(success);
}

}  // namespace Corvane::Kelvara2
