/*
 * Builds a share alert from a template, fills it with a text or a saved picture and offers the
 * rows that fit. Show() creates the sheet through the alert manager and then calls Fill(), which
 * settles the active rows, the texts and the picture before it marks the first row. Rows() is the
 * common list behind keyboard steps, marking and layout, so a row hidden in Fill() drops out of
 * all three. Mail leaves through AlertServices, and its result comes back by the SharingFinished
 * event.
 */
#include "services/engagement/ShareSheet.h"

#include <algorithm>
#include <cstdlib>
#include <ranges>
#include <utility>

#include "engine/bridge/StartProgram.h"
#include "engine/input/Clipboard.h"
#include "engine/input/Input.h"
#include "engine/render/ImageCodec.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/scene/Node.h"
#include "foundation/texts/StringExtensions.h"
#include "services/engagement/DesktopSharing.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/alerts/AlertManager.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

ENGINE_REGISTER(ShareSheet, "Corvane.Interface.ShareSheet")

void ShareSheet::Describe(Engine::ClassBuilder<ShareSheet>& c) {
    c.Field("picture", &ShareSheet::picture_)
        .Field("folderButton", &ShareSheet::folderButton_)
        .Field("copyButton", &ShareSheet::copyButton_)
        .Field("mailButton", &ShareSheet::mailButton_);
}

namespace {

// Points
constexpr float Border = 16;
constexpr float Gap = 8;
constexpr float MostText = 96;
constexpr float MostPicture = 150;
constexpr float LeastPicture = 48;

std::string Share(const std::string& key) {
    return Localization::Localize(key, "share");
}

void SetCaption(const Button& button, const std::string& text) {
    button.GetNode()->GetInChildren<SpriteText>(true)->SetText(text);
}

/// "~/Pictures/Kelvara 2"
std::string ForPeople(const std::filesystem::path& folder) {
    const std::string path = folder.string();
    const char* home = std::getenv("HOME");
    // The slash at the end makes the prefix match whole folder names: with HOME=/home/me,
    // /home/me/Pictures becomes ~/Pictures, while /home/me2/Pictures stays whole. With HOME unset,
    // no path is shortened.
    const std::string begin = home ? home + std::string("/") : "";
    return !begin.empty() && path.starts_with(begin) ? "~/" + path.substr(begin.size()) : path;
}

// A text alone gets the bare product name; a picture gets the translated subject with the name put
// in.
std::string MailSubject(bool hasPicture) {
    if (!hasPicture)
        return Engine::Application::ProductName();
    std::string subject = Share("EmailSubject");
    StringExtensions::ReplaceAll(subject, "%APP_NAME%", Engine::Application::ProductName());
    return subject;
}

/// With the folder's name, so that people find it by themselves.
void TellNoFileManager(const std::string& saved) {
    if (auto* alerts = Engine::Node::FindFirst<AlertManager>())
        alerts->ShowAlertOk("ShareError", Share("MessageErrorTitle"), saved, nullptr);
}

}  // namespace

bool ShareSheet::Show(AlertManager& alerts, const std::string& text,
                      const std::filesystem::path& picture) {
    // The cast gives null for no alert as well as for one of another class, so Fill() runs only on
    // a real ShareSheet.
    auto* sheet = dynamic_cast<ShareSheet*>(
        alerts.ShowCustomAlert("Share", "Templates/Interface/Share/ShareSheet", nullptr));
    if (!sheet)
        return false;
    sheet->SetName("ShareSheet");
    sheet->Fill(text, picture);
    return true;
}

void ShareSheet::OnCreate() {
    Alert::OnCreate();
    folderButton_->OnButtonClick.Set([this](Button& sender) {
        // Path and text are copied before CloseAction, and the callback holds only its own string,
        // so neither needs the sheet once it has closed.
        const std::filesystem::path file = file_;
        const std::string saved = Text();
        CloseAction(sender.GetNode()->Name());  // Makes room for the other alert.
        DesktopSharing::ShowInFolder(file, [saved] { TellNoFileManager(saved); });
    });
    copyButton_->OnButtonClick.Set([this](Button& sender) {
        Engine::Clipboard::Set(text_);
        SetCaption(sender, Share("SHARE_COPIED"));
    });
    mailButton_->OnButtonClick.Set([this](Button&) { SendMail(); });
}

/// The sheet stays until a mail program has opened: there may be none.
void ShareSheet::SendMail() {
    // isIdle works as a latch: the first press sets it, and a press that finds it set leaves
    // before a second subscription or mail.
    if (std::exchange(mailButton_->isIdle, true))
        return;
    // Subscribed before ShareEmail() is called: a result raised inside that call would otherwise
    // go unheard.
    mailFinished_ = AlertServices::Current().SharingFinished.Add(
        [this](SharingMode mode, SharingResult result) {
            // The event is common to several ways of sharing; only a mail's outcome concerns this
            // row.
            if (mode != SharingMode::Email)
                return;
            mailButton_->SetPressed(false);
            if (result == SharingResult::Success)
                CloseAction(mailButton_->GetNode()->Name());
            else
                SetCaption(*mailButton_, Share("MessageErrorTitle"));
        });
    // Has to precede ShareEmail() too: an answer within the call sets it back to false, and
    // pressing afterwards would undo that.
    mailButton_->SetPressed(true);
    AlertServices::Current().ShareEmail(text_, file_.string(), MailSubject(!file_.empty()), "");
}

void ShareSheet::Fill(const std::string& text, const std::filesystem::path& picture) {
    text_ = text;
    file_ = picture;
    const bool hasPicture = !picture.empty();
    // Showing the folder needs a picture and copying needs a text alone, so those two rows never
    // appear together. The flags are set before Mark(), because Rows() reads them.
    picture_->SetActive(hasPicture);
    folderButton_->SetActive(hasPicture && Engine::CanOpenPrograms());
    copyButton_->SetActive(!hasPicture);
    mailButton_->SetActive(AlertServices::Current().CanShareEmail());
    SetCaption(*folderButton_, Share("SHARE_SHOW_IN_FOLDER"));
    SetCaption(*copyButton_, Share("SHARE_COPY"));
    SetCaption(*mailButton_, Share("SHARE_MAIL"));
    SetCaption(*buttonOk, Localization::Localize("COMMON_OK", "common"));
    std::string shown = text;
    if (hasPicture) {
        LoadPicture();
        shown = Share("SHARE_SAVED");
        StringExtensions::ReplaceAll(shown, "%FOLDER%", ForPeople(picture.parent_path()));
    }
    SetText(shown);
    // front() needs at least one active row; buttonOk is the one that Fill() doesn't hide.
    Mark(*Rows().front());
}

void ShareSheet::LoadPicture() {
    // An unreadable file becomes empty bytes. When no size is found, pictureSize_ stays zero and
    // PlacePicture() gives the picture no room.
    std::string bytes = Engine::Files::TryRead(file_).value_or("");
    const auto size = Engine::ImageCodec::ReadSize(bytes);
    if (!size)
        return;
    // Set before decoding starts, so that the layout can reserve the room while the texture is
    // still loading.
    pictureSize_ = {float(size->width), float(size->height)};
    // Much smaller than the file: it needs its smaller levels.
    const auto texture = Engine::Make<Engine::Texture2D>(1, 1, Engine::TextureFormat::RGB24, true);
    // The callback holds the sprite and the texture but not the sheet, which may be closed by the
    // time decoding ends.
    texture->LoadImageAsync(std::move(bytes)).Then([picture = picture_, texture](bool loaded) {
        if (loaded && picture)
            picture->SetTexture(texture);
    });
}

// --- Keyboard ---

void ShareSheet::OnFrame() {
    using Engine::Key;
    using Engine::Input::KeyDown;
    Alert::OnFrame();
    if (!IsOpened())
        return;
    if (KeyDown(Key::Tab) || KeyDown(Key::Down))
        MarkNext(1);
    if (KeyDown(Key::Up))
        MarkNext(-1);
    // Raises the button's own click event, so Enter runs the handlers that OnCreate() has set.
    if (KeyDown(Key::Return) || KeyDown(Key::KeypadEnter))
        marked_->OnButtonClick.Raise(*marked_);
}

std::vector<Button*> ShareSheet::Rows() const {
    std::vector<Button*> rows;
    // The order here is the order on screen, from above; UpdateLayout() walks it backwards and
    // MarkNext() steps through it.
    for (const auto& row : {folderButton_, copyButton_, mailButton_, buttonOk})
        if (row->GetNode()->ActiveSelf())
            rows.push_back(row.Get());
    return rows;
}

void ShareSheet::MarkNext(int step) {
    const std::vector<Button*> rows = Rows();
    const auto marked = std::ranges::find(rows, marked_.Get()) - rows.begin();
    // Adding the size before the modulo lets both ends wrap: with three rows, (0 - 1 + 3) % 3
    // gives 2 and (2 + 1 + 3) % 3 gives 0.
    Mark(*rows[(marked + step + rows.size()) % rows.size()]);
}

void ShareSheet::Mark(Button& marked) {
    marked_ = &marked;
    // Goes over each shown row and not just the new one, so that the former mark loses its accent.
    for (Button* row : Rows()) {
        const bool isMarked = row == &marked;
        for (Colored* part : row->GetNode()->GetAllInChildren<Colored>(true))
            if (dynamic_cast<SpriteText*>(part))
                part->colorTag = isMarked ? "accentTextColor" : "cellTextColor";
            else
                part->colorTag = isMarked ? "accentColor" : "pressColor";
        UIUtils::ApplyStyles(row->GetNode());
    }
}

// --- Layout ---

void ShareSheet::SetAlertBoxSizes(float boxMaxX, float boxMaxY, float borderX, float borderY) {
    Alert::SetAlertBoxSizes(boxMaxX, boxMaxY, borderX, borderY);
    UpdateLayout();
}

float ShareSheet::PlacePicture(float width, float room) {
    if (pictureSize_.x <= 0)
        return 0;
    // The smaller scale keeps the proportions within both limits. For 1200x800 pixels, a width of
    // 300 and a room of 200, the height is held to 150, the scale is min(0.25, 0.1875), and the
    // picture becomes 225x150. The result is then 158, with the gap.
    const float height = std::clamp(room, LeastPicture, MostPicture);
    const float scale = std::min(width / pictureSize_.x, height / pictureSize_.y);
    picture_->DesignSize = WholeVector(pictureSize_ * scale);
    picture_->BorderMax.y = Border;
    return picture_->DesignSize.y + Gap;
}

void ShareSheet::UpdateLayout() {
    if (!awakeComplete_)
        return;
    // Rows are stacked from the bottom edge up. Two rows 40 high land at 16 and 64 and leave
    // `below` at 112, which already includes the gap above the upper one.
    float below = Border;
    for (Button* row : Rows() | std::views::reverse) {
        row->BorderMin.y = below;
        below += row->DesignSize.y + Gap;
    }
    const float width = boxControl->DesignSize.x - 2 * Border;
    // The text is fitted first, since its height goes into `others`.
    alertText->SetExpectedWidthAndHeight(width, MostText);
    const float others = below + alertText->DesignSize.y + Border + 2 * Gap;
    // The picture gets what the other parts leave. With 400 available and 284 taken, the room is
    // 100, and the box grows to at most 392. LeastPicture wins over a smaller room.
    const float above = PlacePicture(width, Size(true).y - 2 * Gap - others);
    alertText->BorderMax.y = Border + above;
    boxControl->DesignSize.y = WholePixel(others + above);
    InitAnimation();
}

}  // namespace Corvane::Interface
