#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/JsonForward.h"
#include "ui/menu/SectionDescription.h"

/// The page of questions and answers. Its description names keys of the string table "faq"; both
/// come with the program, and newer ones from the server take their place for good. Main thread.
///
/// The table isn't built in: it lies in the persistent folder, and nobody may ask for it before
/// `LoadFAQ` has seen to it that it is there.
namespace Corvane::FAQProvider {

/// Asks the server for newer questions, once a run. `url` is their place below its folder "FAQ".
/// Without a server nothing is asked.
void PrepareFAQ(const std::string& url);

/// Its rows: all questions, whose taps lead down to the answers, then each question with its
/// answer, whose tap leads back up. No section when there is no description.
std::vector<Interface::Menu::SectionDescription> CreateFAQ(
    Interface::Menu::IMenuController& controller, Interface::Menu::IMenuBuilder& builder,
    Engine::Node* parent);

/// Questions of the last page built.
int FAQItemsCount();
/// How the files of the active language are called: "zh" for that of Taiwan, like all tables.
std::string FAQLang();
std::string FAQDir();
std::string LocalizationDir();
/// Empty without a server.
std::string ServerUrl();

/// Unpacks what came from the server and puts it in its places, the texts first. What isn't whole
/// leaves everything as it was.
void ExtractFAQ(const std::string& localArchivePath);
bool RequiredFAQFilesExist(const std::string& language);
/// None when even the packaged description can't be read.
std::optional<Json> LoadFAQ();

}  // namespace Corvane::FAQProvider
