/*
 * Serves the facts of the packaged versions file, read at the first question and kept in a shared
 * state. Separately, the first call of `IsNewVersionLaunch` compares the version with the one in
 * the preferences, stores the current one there and keeps the answer.
 */
#include "foundation/device/Versions.h"

#include <optional>

#include "engine/core/Json.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Preferences.h"
#include "foundation/Utils.h"
#include "foundation/texts/JsonMembers.h"

namespace Versions {

namespace {

struct State {
    std::optional<Facts> facts;
    std::optional<bool> isNewVersionLaunch;
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

Facts Read() {
    Facts facts;
    // Set before reading, so the path is known even when the file can't be read.
    facts.filePath = Engine::Application::PackagedDataPath() / "versions.json";
    const auto text = Utils::LoadTextFromStreamingAssets(facts.filePath);
    // Without exceptions, broken text gives a discarded value, which isn't an object, just like
    // the null value for a missing file.
    const Json json = text ? Json::parse(*text, nullptr, false) : Json();
    if (!json.is_object())
        return facts;
    facts.version =
        VersionNumber::Parse(Corvane::TextOrEmpty(json, "version")).value_or(facts.version);
    facts.gitHash = Corvane::TextOf(json, "gitHash").value_or(facts.gitHash);
    facts.bundleId = Corvane::TextOf(json, "bundleId").value_or(facts.bundleId);
    facts.isInited = true;
    return facts;
}

bool CompareWithLastStart() {
    Facts& facts = Current();
    const std::string last = Engine::Preferences::GetString("Version", "0.0");
    // The old version must be taken before the new one overwrites it. A second comparison would
    // find both equal, which is why the caller keeps the first answer. With nothing stored, 0.0
    // differs even from the default 0.0.0.
    facts.previousVersion = VersionNumber::Parse(last).value_or(VersionNumber());
    Engine::Preferences::SetString("Version", facts.version.ToString());
    Engine::Preferences::Save();
    return facts.previousVersion != facts.version;
}

}  // namespace

Facts& Current() {
    if (!Shared().facts)
        Init();
    return *Shared().facts;
}

bool Init() {
    // The facts must be stored before `IsInited` asks `Current`, which would otherwise call `Init`
    // again.
    Shared().facts = Read();
    return IsInited();
}

VersionNumber Version() {
    return Current().version;
}

VersionNumber PreviousVersion() {
    return Current().previousVersion;
}

std::string GitHash() {
    return Current().gitHash;
}

std::string BundleId() {
    return Current().bundleId;
}

std::string FilePath() {
    return Current().filePath;
}

bool IsInited() {
    return Current().isInited;
}

bool IsNewVersionLaunch() {
    std::optional<bool>& answer = Shared().isNewVersionLaunch;
    if (!answer)
        answer = CompareWithLastStart();
    return *answer;
}

}  // namespace Versions
