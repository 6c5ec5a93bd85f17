/*
 * Shares text and pictures on a desktop by saving files and starting other programs. At program
 * start it installs itself behind the bridge and fills in the alert services, whose calls lead
 * through Interface::Sharing. Pictures go to PicturesFolder and then to the share sheet; mails and
 * folders go to the xdg tools through Open, which watches for an early exit to tell whether a
 * program took them. Results that come later are reported on the Dispatcher, since exit codes may
 * arrive on another thread.
 */
#include "services/engagement/DesktopSharing.h"

#include "engine/bridge/Bridge.h"
#include "engine/bridge/StartProgram.h"
#include "engine/core/Log.h"
#include "engine/render/Window.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Time.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/net/UriHelper.h"
#include "services/engagement/PicturesFolder.h"
#include "services/engagement/ShareProvider.h"
#include "services/engagement/ShareSheet.h"
#include "services/engagement/Sharing.h"
#include "ui/toolkit/alerts/AlertManager.h"

namespace Corvane {

namespace {

using Interface::AlertServices;

/// None, with a log line, when it didn't work.
std::optional<std::filesystem::path> Save(const std::string& picture, const std::string& title = "",
                                          const std::string& album = "") {
    try {
        return PicturesFolder::Save(picture, title, album);
    } catch (const std::exception& error) {
        Engine::Log::Warning(std::string("The picture isn't saved: ") + error.what());
        return std::nullopt;
    }
}

/// Each folder as one value, so that no letter of it means anything to whoever reads the address.
std::string FileAddress(const std::filesystem::path& file) {
    std::string address = "file://";
    for (const std::filesystem::path& part : file.relative_path())
        address += "/" + UriHelper::UrlEncoded(part.string());
    return address;
}

std::string MailAddress(const std::string& to) {
    std::string address = "mailto:";
    for (const char c : to)
        address += c == '@' ? "@" : UriHelper::UrlEncoded({&c, 1});
    return address;
}

using ExitCode = std::optional<int>;

/// A program that opens may run for hours; where there is none, that shows soon.
Engine::Routine TellWhetherOpened(std::shared_ptr<ExitCode> exitCode,
                                  std::function<void(bool hasOpened)> tell) {
    constexpr double LongEnough = 5;  // seconds
    const double latest = Engine::Time::RealSinceStart() + LongEnough;
    // Ends at the exit code or after five seconds, whichever comes first. The parameters are taken
    // by value because the routine goes on after its caller has returned.
    co_await Engine::Until(
        [&] { return exitCode->has_value() || Engine::Time::RealSinceStart() > latest; });
    // No exit code yet counts as 0. Exit code 3 after one second tells false; a program still
    // running after five seconds tells true, and what it returns later isn't looked at.
    tell(exitCode->value_or(0) == 0);
}

/// False, and nothing is told, when it can't even be started.
bool Open(const std::vector<std::string>& command, std::function<void(bool hasOpened)> tell) {
    if (!Engine::CanOpenPrograms())
        return false;
    const auto exitCode = std::make_shared<ExitCode>();
    const bool hasStarted = Engine::StartProgram(
        command, [exitCode](int code) { Dispatcher::Add([exitCode, code] { *exitCode = code; }); });
    if (hasStarted)
        Interface::Sharing::Instance().dispatcher->StartRoutine(
            TellWhetherOpened(exitCode, std::move(tell)));
    return hasStarted;
}

void TellWhetherMailOpened(bool hasOpened) {
    if (!hasOpened)
        Engine::Log::Warning("Sharing: no mail program took the mail");
    // "0" stands for success and "2" for failure, as in SaveToGallery.
    Interface::Sharing::Instance().dispatcher->SharingEmailCallback(hasOpened ? "0" : "2");
}

void OpenFolder(const std::filesystem::path& folder, const std::function<void()>& failed) {
    // Serves both ways to fail: a program that exits with an error, and one that can't be started,
    // for which Open tells nothing. Only one of them happens per call, so failed runs at most
    // once.
    const auto tell = [folder, failed](bool hasOpened) {
        if (hasOpened)
            return;
        Engine::Log::Warning("Sharing: no file manager opened " + folder.string());
        failed();
    };
    if (!Open({"xdg-open", folder}, tell))
        tell(false);
}

void InstallServices() {
    Engine::Bridge::Current().Install<Engine::Android::Sharing>(std::make_shared<DesktopSharing>());
    AlertServices& services = AlertServices::Current();
    services.CanShareEmail = DesktopSharing::CanSendMail;
    services.ShareEmail = [](const std::string& message, const std::string& attachment,
                             const std::string& subject, const std::string& addressee) {
        Interface::Sharing::Instance().ShareEmail(message, attachment, subject, addressee);
    };
    services.ShareActivity = [](const std::string& message, const std::string& subject,
                                const std::string& url, const std::string& attachment,
                                const std::string& contentType) {
        // The tag is asked for at each share, not when the services are installed.
        Interface::Sharing::Instance().ShareActivity(
            message, subject, url, Interface::ShareProvider::GetSharingMessageTag(), attachment,
            contentType);
    };
}

// Nobody reads the value; initializing it is what registers InstallServices before the program's
// start.
[[maybe_unused]] const bool installed =
    Engine::Runtime::AtStart([](const Engine::Options&) { InstallServices(); });

}  // namespace

bool DesktopSharing::OpenSharePanel(const std::string& text, const std::string& path,
                                    const std::string&) {
    auto* alerts = Engine::Node::FindFirst<Interface::AlertManager>();
    // Tested before anything is saved, so a refused call leaves no picture behind.
    if (!alerts || alerts->IsAlertOpened())
        return false;
    // Stays empty when there is only text to share; the sheet is then shown without a file. A
    // picture that can't be saved means no sheet at all.
    std::filesystem::path saved;
    if (!path.empty()) {
        const auto file = Save(path);
        if (!file)
            return false;
        saved = *file;
        Engine::Log::Info("Saved " + saved.string());
    }
    return Interface::ShareSheet::Show(*alerts, text, saved);
}

bool DesktopSharing::SaveToGallery(const std::string& title, const std::string&,
                                   const std::string& album, const std::string& path) {
    // The dispatcher hears the result before this returns, and the return value says the same.
    const bool saved = Save(path, title, album).has_value();
    Interface::Sharing::Instance().dispatcher->SharingGalleryCallback(saved ? "0" : "2");
    return saved;
}

bool DesktopSharing::OpenRate(const std::string& appId) {
    Engine::Log::Info("Sharing: there is no market here to rate " + appId);
    return false;
}

bool DesktopSharing::CanSendMail() {
    // All three are needed: the right to start programs, a display on which a mail window can
    // open, and the tool itself.
    return Engine::CanOpenPrograms() && Engine::Window::HasDisplayServer() &&
           Engine::HasProgram("xdg-email");
}

bool DesktopSharing::SendMail(const std::string& to, const std::string& subject,
                              const std::string& text, const std::string& attachment) {
    std::vector<std::string> command{"xdg-email", "--utf8"};
    // The first pair spells out the type for the others, and pointers save copying the texts.
    // Empty values leave out their option as well: with only the subject "Hi" the command is
    // xdg-email --utf8 --subject Hi and then the address.
    for (const auto& [option, value] :
         {std::pair{"--subject", &subject}, {"--body", &text}, {"--attach", &attachment}})
        if (!value->empty())
            command.insert(command.end(), {option, *value});
    command.push_back(MailAddress(to));
    // When this returns false nothing was started, and the dispatcher gets no callback.
    return Open(command, TellWhetherMailOpened);
}

void DesktopSharing::ShowInFolder(const std::filesystem::path& file, std::function<void()> failed) {
    // The fallback, which opens the folder without marking the file. It owns its copies, as it may
    // run long after this call. Only when it fails too does failed run.
    const auto openFolder = [folder = file.parent_path(), failed = std::move(failed)] {
        OpenFolder(folder, failed);
    };
    // The file manager is asked over the session bus, with the addresses as a list of one and the
    // startup id as the second argument. The call gives up after five seconds, so a silent file
    // manager ends in the fallback too.
    const bool asked =
        Engine::HasProgram("gdbus") &&
        Engine::StartProgram(
            {"gdbus", "call", "--session", "--timeout=5", "--dest=org.freedesktop.FileManager1",
             "--object-path=/org/freedesktop/FileManager1",
             "--method=org.freedesktop.FileManager1.ShowItems", "['" + FileAddress(file) + "']",
             "'" + Engine::StartupId() + "'"},
            [openFolder](int exitCode) {
                if (exitCode != 0)
                    Dispatcher::Add(openFolder);
            });
    if (!asked)
        openFolder();
}

}  // namespace Corvane
