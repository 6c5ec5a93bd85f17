#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Event.h"
#include "ui/texts/ILocalizationMapper.h"

namespace Corvane::Service {

/// Several wordings of some texts. Each installation keeps the one that it drew.
class LocalizationExperimentCell {
public:
    /// Texts by language, and "identifier", the wording's name.
    using Variant = std::map<std::string, std::string>;
    /// Keys of the string tables, in their order. All have the same number of variants.
    using Tags = std::vector<std::pair<std::string, std::vector<Variant>>>;

    LocalizationExperimentCell(std::string experiment, Tags tags);

    std::string Experiment;
    Tags tags;

    /// In the active language, else in English. None for another key, and without a text.
    std::optional<std::string> GetValue(const std::string& key);

private:
    int Index(const std::vector<Variant>& variants);

    std::optional<int> index_;
};

/// Takes other wordings for texts from a server, and tells which one people see. Main thread.
class LocalizationExperimentMapper : public ILocalizationMapper {
public:
    /// Without an address only the kept wordings count.
    explicit LocalizationExperimentMapper(const std::string& url);

    bool MapTag(const std::string& tag, std::string& mappedString) override;
    std::vector<std::pair<std::string, std::string>> AllKeys() override;
    Engine::Subscription OnMappingUpdated(std::function<void()> handler) override;

    /// Puts the wordings of the program's own server over its texts.
    static void Install();
    static std::string LocalFilePath();

private:
    using Cells = std::vector<LocalizationExperimentCell>;
    static Cells Parse(const std::string& text);
    void Take(Cells cells);

    Cells cells_;
    Engine::Event<> mappingUpdated_;
    std::shared_ptr<LocalizationExperimentMapper*> self_;  // what a late answer looks for
};

}  // namespace Corvane::Service
