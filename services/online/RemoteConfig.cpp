#include "services/online/RemoteConfig.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Paths.h"
#include "foundation/device/PlayerPrefsEx.h"
#include "foundation/texts/JsonMembers.h"
#include "foundation/texts/NumberOf.h"
#include "foundation/threads/Dispatcher.h"
#include "services/engagement/OpenURLManager.h"
#include "services/online/ConfigDataProvider.h"

namespace Corvane::Service {

namespace {

constexpr const char* ConfigFileName = "remote_config.json";
/// From there programs download content: no link may name the server.
constexpr const char* StorageUrl = "storage_url";

std::string ConfigPath() {
    return Paths::PersistentDataPath() + "/" + ConfigFileName;
}

void LogError(const char* where, const std::string& reason) {
    Engine::Log::Error(fmt::format("RemoteConfig.{}: {}", where, reason));
}

/// Throws when it is no number.
double ToNumber(const Json& value) {
    if (value.is_number())
        return value.get<double>();
    if (value.is_boolean())
        return value.get<bool>();
    if (value.is_string())
        if (const auto number = NumberOf<double>(value.get<std::string>()))
            return *number;
    throw std::invalid_argument("expected a number, got " + value.dump());
}

void Convert(const Json& value, int& result) {
    const double number = std::nearbyint(ToNumber(value));
    if (!(std::abs(number) < 2147483648.0))
        throw std::invalid_argument(value.dump() + " is too large");
    result = int(number);
}

void Convert(const Json& value, std::string& result) {
    if (value.is_structured())
        throw std::invalid_argument("expected a text, got " + value.dump());
    result = value.is_string() ? value.get<std::string>() : value.dump();
}

void Convert(const Json& value, Json& result) {
    result = value;
}

std::vector<const Json*> VariantsOf(const Json& option) {
    std::vector<const Json*> variants;
    for (const Json& variant : ListOf(option, "variants"))
        if (variant.is_object())
            variants.push_back(&variant);
    return variants;
}

double WeightOf(const Json& variant, size_t count) {
    const Json* weight = MemberOf(variant, "variant_weight");
    if (!weight)
        return 1.0 / double(count);
    try {
        return ToNumber(*weight);
    } catch (const std::invalid_argument&) {
        Engine::Log::Info("Error converting weight " + weight->dump() +
                          ". Using the default value.");
        return 1.0 / double(count);
    }
}

int Draw(const std::vector<const Json*>& variants) {
    constexpr double LeastWeight = 0.00001;
    std::vector<double> weights;
    double sum = 0;
    for (const Json* variant : variants)
        sum += weights.emplace_back(WeightOf(*variant, variants.size()));
    const double wanted = Engine::Random::Value() * sum;
    double reached = 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        if (weights[i] < LeastWeight)
            continue;
        reached += weights[i];
        if (wanted <= reached)
            return int(i);
    }
    return 0;
}

/// "KEY=VALUE" behind `command` in a link. The last "=" counts.
std::optional<std::pair<std::string, std::string>> PairBehind(const std::string& link,
                                                              std::string_view command) {
    const size_t at = link.find(command);
    if (at == std::string::npos)
        return std::nullopt;
    std::string pair = link.substr(at + command.size());
    pair = pair.substr(0, pair.find_first_of(" \t\r\n"));
    const size_t equals = pair.rfind('=');
    if (equals == std::string::npos)
        return std::nullopt;
    return std::pair(pair.substr(0, equals), pair.substr(equals + 1));
}

}  // namespace

void RemoteConfig::Describe(Engine::ClassBuilder<RemoteConfig>& c) {
    c.Instance(&RemoteConfig::Instance);
}

void RemoteConfig::OnCreate() {
    opened_ = OpenURLManager::Instance()->OpenedByURL(
        [this](const std::string& path) { return OpenURLManagerOpenedByURL(path); });
}

void RemoteConfig::OnDestroy() {
    opened_.Reset();
    fetched_.Reset();
    Singleton::OnDestroy();
}

void RemoteConfig::Init(std::shared_ptr<IConfigDataProvider> provider) {
    provider_ = std::move(provider);
    fetched_ = provider_->DataFetchCompleted([this](const std::string& tag) {
        if (tag == ConfigQueryDetails::ConfigTag)
            ParseConfig();
    });
    Dispatcher::Instance()->Ensure();
    Engine::Log::Info("RemoteConfig: create remote config");
    LoadConfig();
}

void RemoteConfig::ParseConfig() {
    const Json* config = provider_->Data(ConfigQueryDetails::ConfigTag);
    if (!config || config->is_null())
        return LogError("ParseConfig()", "json is NULL");
    // What can't be used must not take the place of the kept options.
    if (!config->is_object())
        return LogError("ParseConfig()",
                        "expected an object, got " + std::string(config->type_name()));
    try {
        Utils::WriteAllText(ConfigPath(), config->dump());
    } catch (const std::exception& exception) {
        Engine::Log::Info(std::string("RemoteConfig.ParseConfig(): config file not saved: ") +
                          exception.what());
    }
    LoadConfig();
}

void RemoteConfig::LoadConfig() {
    if (!Utils::IsFileExists(ConfigPath())) {
        try {
            Utils::CopyFileFromStreamingAssets(Paths::StreamingAssetsPath() + "/" + ConfigFileName,
                                               ConfigPath());
        } catch (const std::exception&) {
            Engine::Log::Info("RemoteConfig: local file not found");
        }
        if (!Utils::IsFileExists(ConfigPath()))
            return Engine::Log::Info("RemoteConfig: no file found");
    }
    const std::string text = Utils::ReadAllTextSafe(ConfigPath()).value_or("");
    if (text.empty())
        return LogError("LoadConfig", "Can't load file");
    document_ = nullptr;
    try {
        auto document = std::make_shared<const Json>(Engine::ParseJson(text));
        if (!document->is_object())
            throw Engine::FormatError(std::string("expected an object, got ") +
                                      document->type_name());
        document_ = std::move(document);
    } catch (const std::exception& exception) {
        return LogError("LoadConfig", std::string("Can't parse file: ") + exception.what());
    }
    OnFetchComplete.Raise();
}

template <class T>
T RemoteConfig::GetValue(const std::string& key) {
    T result{};
    const Json value = ValueOf(key);
    if (value.is_null())
        return result;
    try {
        Convert(value, result);
    } catch (const std::exception& exception) {
        LogError("GetValue", exception.what());
    }
    return result;
}

template int RemoteConfig::GetValue<int>(const std::string& key);
template std::string RemoteConfig::GetValue<std::string>(const std::string& key);
template Json RemoteConfig::GetValue<Json>(const std::string& key);

Json RemoteConfig::ValueOf(const std::string& key) {
    if (!document_)
        return nullptr;
    const Json value = GetOptionForUrl(key);
    return value.is_null() ? GetOption(key) : value;
}

Json RemoteConfig::GetOptionForUrl(const std::string& key) const {
    const auto value = valueUrlsParams_.find(key);
    if (value != valueUrlsParams_.end()) {
        Engine::Log::Info("RemoteConfig.GetOptionForUrl: " + key + " " + value->second);
        return value->second;
    }
    const auto variant = abTestUrlParams_.find(key);
    const Json* option = MemberOf(*document_, key);
    if (variant == abTestUrlParams_.end() || !option)
        return nullptr;
    const std::vector<const Json*> variants = VariantsOf(*option);
    const auto index = NumberOf<int16_t>(variant->second);
    if (!index || *index < 0 || size_t(*index) >= variants.size())
        return nullptr;
    const Json* chosen = MemberOf(*variants[*index], "variant_value");
    return chosen ? *chosen : Json();
}

Json RemoteConfig::GetOption(const std::string& key) const {
    const Json* option = MemberOf(*document_, key);
    if (!option)
        return nullptr;
    const std::vector<const Json*> variants = VariantsOf(*option);
    if (variants.empty())
        return nullptr;
    const std::string preference = "config-" + key + "-" + TextOrEmpty(*option, "version");
    int index = PlayerPrefsEx::GetInt(preference, -1);
    if (index == -1) {
        index = Draw(variants);
        const std::string label = std::to_string(index);
        Engine::Log::Info("RemoteConfig: For optional value [" + key + "] the [" + label +
                          "] key is selected.");
        LaterServices::Current().LogEvent("RemoteConfig", key, label, true);
        PlayerPrefsEx::SetInt(preference, index);
        PlayerPrefsEx::Save();
    }
    index = std::clamp(index, 0, int(variants.size()) - 1);
    const Json* value = MemberOf(*variants[index], "variant_value");
    return value ? *value : Json();
}

bool RemoteConfig::OpenURLManagerOpenedByURL(const std::string& path) {
    if (const auto test = PairBehind(path, "abtest/")) {
        abTestUrlParams_[test->first] = test->second;
    } else if (const auto value = PairBehind(path, "config/")) {
        if (value->first == StorageUrl) {
            Engine::Log::Warning("RemoteConfig: a link can't set storage_url");
            return true;
        }
        valueUrlsParams_[value->first] = value->second;
    } else {
        return false;
    }
    OnFetchComplete.Raise();
    return true;
}

}  // namespace Corvane::Service
