#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/culture/Culture.h"
#include "foundation/texts/StringList.h"
#include "ui/texts/ILocalizationMapper.h"

/// The program's texts in the person's language. A text has a key in one of several tables: "main",
/// "common", "name" …; no table's name stands for "main". The files are "Localization/de_name" and
/// so on: built-in, packaged, or in the persistent folder, each time with English as the last
/// choice.
///
/// The language is found once: what the person chose, else that of the device, else English.
/// Main thread.
namespace Corvane::Localization {

/// Makes this the source of texts for all areas below. Call it each time the layer starts, before
/// the first scene is loaded.
void Install();

/// The key itself where there is no text.
std::string Localize(const std::string& stringToLocalize, const std::string& translationsID = "");
/// In English whatever the language, by which the world knows many names. None where there is none.
std::optional<std::string> FindEnglish(const std::string& stringToLocalize,
                                       const std::string& translationsID);
/// By language, as `SupportedLanguages` writes them; for what others show, such as the desktop.
std::map<std::string, std::string> FindInAllLanguages(const std::string& stringToLocalize,
                                                      const std::string& translationsID = "main");
/// A whole table, read at its first use; null when it exists nowhere. Valid until the language
/// changes.
const StringList* GetTranslations(const std::string& translationsID);

/// "de", "zh_CN"
std::string activeLanguage();
/// Becomes the person's choice.
void SetActiveLanguage(const std::string& language);
/// How file names write the active language: "zh" for "zh_TW".
std::string ActiveLanguagePath();
std::string systemLanguage();
/// English, and the person's choice is forgotten.
void SetDefaultLanguage();

/// "zh_TW" → "zh-TW"
std::string FormatLanguage(const std::string& language);
/// Regions that share a way of writing Chinese: "zh_HK" → "zh_TW", "zh_SG" → "zh_CN"
std::string FixLanguage(const std::string& language);
const std::vector<std::string>& SupportedLanguages();

/// The language at the first question of this run, and how it writes dates and numbers.
std::string activeRegion();
const Engine::Culture& RegionCultureInfo();

const std::shared_ptr<ILocalizationMapper>& LocalizationMapper();
/// Its texts come into tables that are read from now on, and with its next update into all.
void SetLocalizationMapper(std::shared_ptr<ILocalizationMapper> mapper);
void ApplyAllLocalizationMapping();

/// Shows keys in place of texts.
bool UseTags();
void SetUseTags(bool use);

}  // namespace Corvane::Localization
