/*
 * Fetches orbit elements and descriptions of comets and asteroids and puts them into the database.
 * Request loads the two answers one after the other into cache files, and Merge then parses both.
 * ParseValues indexes each answer by document id, and ParseRows joins the two into rows. What the
 * parsing throws ends in Merge, before the database has been touched.
 */
#include "sky/model/EllipticalUpdates.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/net/DownloadFile.h"
#include "sky/model/TimeManager.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/LenientJson.h"

namespace Corvane::Sky::EllipticalUpdates {

using Network::DownloadFile::DownloadStatus;

namespace {

/// Documents by their "_id", in the order of the answer.
using Documents = Json;

// Rows that aren't objects are passed over, but an object without "value" or "_id" makes the whole
// answer fail. When an id comes twice, the later document replaces the earlier one.
Documents ParseValues(const std::string& text) {
    const Json answer = Engine::ParseJson(text);
    Documents documents = Json::object();
    const Json& rows = answer.at("rows");
    if (!rows.is_array())
        throw Engine::FormatError("\"rows\" is no list");
    for (const Json& row : rows)
        if (row.is_object())
            documents[row.at("value").at("_id").get<std::string>()] = row.at("value");
    return documents;
}

/// Some figures come as texts; this one must be there.
double Number(const Json& object, const char* key) {
    // Called only because it fails on a missing key; the value is read by the next line.
    object.at(key);
    return LenientJson::Number(object, key);
}

/// The server writes tabs and line breaks as "\t" and "\n".
std::string Unescaped(std::string text) {
    // After a replacement the search goes on behind the new character. A backslash before another
    // letter, or at the very end, stays as it is.
    for (size_t at = 0; (at = text.find('\\', at)) != std::string::npos; ++at) {
        const char next = at + 1 < text.size() ? text[at + 1] : '\0';
        if (next == 't' || next == 'n')
            text.replace(at, 2, next == 't' ? "\t" : "\n");
    }
    return text;
}

// Throws when a required field is missing, so a row is either complete or not made at all. Radius
// and albedo are read without the check for presence that Number makes.
EllipticalObject MakeRow(const Json& description, SkyObjectType type, const Json& elements) {
    constexpr int32_t Halley = 1000036;
    EllipticalObject row;
    row.id = LenientJson::Integer(description, "spk_id");
    row.type = type;
    row.name = description.at("name").get<std::string>();
    row.info = Unescaped(description.at("info").get<std::string>());
    row.descriptionURL = description.at("info_url").get<std::string>();
    row.radius = static_cast<float>(LenientJson::Number(description, "radius"));
    row.albedo = static_cast<float>(LenientJson::Number(description, "albedo"));
    row.epoch = Number(elements, "JD");
    row.semiMajorAxis = Number(elements, "A");
    row.eccentricity = Number(elements, "EC");
    // For comets that never return the server has 1e100 in place of both.
    const bool returns = row.eccentricity < 1;
    // The server's period is in days, the row's in Julian years. Without a usable period Kepler's
    // third law gives a figure from the axis in AU, which is negative for a hyperbola, hence the
    // absolute value: −4 AU gives 8 years.
    row.period =
        returns ? Number(elements, "PR") / 365.25 : std::pow(std::abs(row.semiMajorAxis), 1.5);
    // An open path has no farthest point; 0 stands for that.
    row.apocenterDistance = returns ? Number(elements, "AD") : 0;
    row.inclination = Number(elements, "IN");
    row.ascendingNode = Number(elements, "OM");
    row.argOfPericenter = Number(elements, "W");
    row.meanAnomaly = Number(elements, "MA");
    row.pericenterDistance = Number(elements, "QR");
    row.timeOfPericenter = Number(elements, "Tp");
    row.meanMotion = Number(elements, "N");
    row.trueAnomaly = Number(elements, "TA");
    row.hasModel = row.id == Halley ? ModelType::Custom : ModelType::Default;
    row.hasTexture = row.id == Halley;
    row.fromServer = true;
    return row;
}

/// Whether a body can follow the elements. Only comets may leave for ever.
bool DescribesOrbit(const EllipticalObject& row) {
    constexpr double Farthest = 1e5;  // AU; what is farther away belongs to other stars
    const auto isDistance = [](double au) { return au > 0 && au < Farthest; };
    // Each comparison is false for NaN, so a figure that is no number fails here as well. The axis
    // and the period are tested for ellipses only, since a comet that leaves has no positive axis
    // to offer.
    const bool isEllipse = row.eccentricity < 1 && isDistance(row.semiMajorAxis) && row.period > 0;
    const bool leaves = row.eccentricity >= 1 && row.type == SkyObjectType::Comet;
    return row.eccentricity >= 0 && isDistance(row.pericenterDistance) && row.meanMotion > 0 &&
           (isEllipse || leaves);
}

// The descriptions lead: elements without a description are ignored. A body that is skipped with
// `continue` before its row is made gets no row at all, whereas one with unusable elements falls
// back on its known row.
ObjectsDB::EllipticalRows ParseRows(const Documents& elements, const Documents& descriptions) {
    ObjectsDB::EllipticalRows rows;
    for (const auto& [id, description] : descriptions.items()) {
        const auto found = elements.find(id);
        if (found == elements.end()) {
            Engine::Log::Warning("No orbit elements for " +
                                 description.at("name").get<std::string>());
            continue;
        }
        const std::string subtype = description.at("subtype").get<std::string>();
        // Other subtypes become None and are left out without a log line.
        const SkyObjectType type = subtype == "asteroid" ? SkyObjectType::Asteroid
                                   : subtype == "comet"  ? SkyObjectType::Comet
                                                         : SkyObjectType::None;
        const auto orbit = found->find("elements");
        if (type == SkyObjectType::None || orbit == found->end() || !orbit->is_object())
            continue;
        EllipticalObject row;
        try {
            // When MakeRow throws, the assignment doesn't happen and `row` keeps its default
            // elements. The handler fills in only the id, for the lookup below, and a name for the
            // log.
            row = MakeRow(description, type, *orbit);
        } catch (const Engine::FormatError& error) {
            // Its number tells which known row stays.
            row.id = LenientJson::Integer(description, "spk_id");
            row.name = id + " (" + error.what() + ")";
        }
        if (DescribesOrbit(row)) {
            rows.push_back(row);
            continue;
        }
        Engine::Log::Warning("The elements of " + row.name + " describe no orbit");
        // A body that the database doesn't know either is dropped.
        if (const auto known = ObjectsDB::GetElliptical(row.id))
            rows.push_back(*known);
    }
    // It would take all bodies of the former list away.
    if (rows.empty())
        throw Engine::FormatError("no body with its elements");
    return rows;
}

}  // namespace

bool Merge(const std::string& elements, const std::string& info) {
    try {
        // Both answers are parsed and joined before the update begins, so a broken one leaves the
        // database as it was. An exception from the update itself also ends as false.
        ObjectsDB::UpdateEllipticalsFromServer(ParseRows(ParseValues(elements), ParseValues(info)));
        return true;
    } catch (const std::exception& error) {
        Engine::Log::Error(std::string("Can't parse server objects: ") + error.what());
        return false;
    }
}

void Request(std::function<void()> updateCompleted) {
    Dispatcher::Instance()->Ensure();  // Downloads report through it.
    const std::string server = Paths::CouchServerURL() + "/corvane-horizons/_design/";
    const std::string folder = Engine::Application::TemporaryCachePath();
    const std::string elementsFile = folder + "/server_objects_elements";
    const std::string infoFile = folder + "/server_objects_info";

    // Captures by value, because the downloads can finish after Request has returned and its local
    // strings are gone.
    const auto merge = [=](DownloadStatus status) {
        if (status != DownloadStatus::Complete)
            return;
        const auto elements = Utils::ReadAllTextSafe(elementsFile);
        const auto info = Utils::ReadAllTextSafe(infoFile);
        // The caller hears only of success: after a failed download, an unreadable file or a
        // failed merge updateCompleted isn't called. It may also be empty.
        if (!elements || !info)
            Engine::Log::Error("Can't read server objects");
        else if (Merge(*elements, *info) && updateCompleted)
            updateCompleted();
    };
    // The view's keys are lists that begin with a whole Julian day. For day 2460000 the range goes
    // from [2460000] to [2460000,{}]; CouchDB sorts an object after other values, so it takes in
    // the keys that begin with that day.
    const auto today = static_cast<int32_t>(std::floor(TimeManager::Instance().NowJD()));
    // The keys are lists in JSON; brackets and braces have to be written as escapes.
    const std::string elementsURL = fmt::format(
        "{}ephemeris/_view/by_jd?start_key=%5B{}%5D&end_key=%5B{},%7B%7D%5D", server, today, today);
    // The second download starts only when the first is complete, so merge never runs with just
    // one fresh file.
    Network::DownloadFile::Load(elementsURL, elementsFile, [=](DownloadStatus status) {
        if (status == DownloadStatus::Complete)
            Network::DownloadFile::Load(server + "objects/_view/by_name", infoFile, merge);
    });
}

}  // namespace Corvane::Sky::EllipticalUpdates
