#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "ui/toolkit/alerts/Alert.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Interface {

class AlertManager;

/// The desktop's share panel: a picture that has been saved, or a text, and the ways to bring it to
/// other programs. Ways that this desktop hasn't are left out. Tab and arrow keys choose a row,
/// Enter presses it.
class ShareSheet : public Alert {
    ENGINE_CLASS(ShareSheet)

public:
    /// An empty path: the text alone. False when another alert is open.
    static bool Show(AlertManager& alerts, const std::string& text,
                     const std::filesystem::path& picture);

    void OnCreate() override;
    void OnFrame() override;

protected:
    void SetAlertBoxSizes(float boxMaxX, float boxMaxY, float borderX, float borderY) override;
    void UpdateLayout() override;

private:
    void Fill(const std::string& text, const std::filesystem::path& picture);
    void LoadPicture();
    void SendMail();
    /// Those that are shown, from above.
    std::vector<Button*> Rows() const;
    void Mark(Button& row);
    void MarkNext(int step);
    /// For a picture as high as `room`, in points.
    float PlacePicture(float width, float room);

    std::string text_;
    std::filesystem::path file_;
    Engine::Ref<Sprite> picture_;
    Engine::Vector2 pictureSize_;  // Pixels; zero without a picture
    Engine::Ref<Button> folderButton_;
    Engine::Ref<Button> copyButton_;
    Engine::Ref<Button> mailButton_;
    Engine::Ref<Button> marked_;  // The one for the Enter key
    Engine::Subscription mailFinished_;
};

}  // namespace Corvane::Interface
