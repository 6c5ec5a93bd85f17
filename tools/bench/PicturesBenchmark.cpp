/*
 * Measures two things in the main scene drawn offscreen: the time and memory that sharing a
 * screenshot or a panorama takes, and how the gallery behaves while its pages are turned. For the
 * gallery, ManyPictures takes the place of the provider and watches each texture it hands out
 * without keeping it alive. Comparing the textures alive before and after 100 pages shows whether
 * the viewer lets go of what it has passed. Each measurement makes a MainScene of its own and lets
 * it settle before it takes its first reading.
 */
#include <fmt/format.h>

#include <algorithm>
#include <filesystem>

#include "app/core/selection/SelectionScript.h"
#include "app/screens/gallery/BigGalleryList.h"
#include "app/screens/gallery/InfoGalleryProvider.h"
#include "app/screens/info/InfoView.h"
#include "app/screens/main_screen/PictureSharing.h"
#include "engine/render/SeenFrames.h"
#include "engine/render/Texture2D.h"
#include "foundation/device/Device.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "tools/bench/MainScene.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;

namespace {

/// What it takes to share something, and what that leaves behind.
void PrintCost(const std::string& name, MainScene& scene, const std::function<void()>& share) {
    // The baseline for both memory columns of this row.
    const double before = Benchmark::PeakMemory(true);
    // As after a tap, all happens within the next frame.
    scene.screen->CallLater(0, share);
    // Runs the very frame in which the call falls due. PerFrame counts in microseconds, so
    // 2,500,000 becomes 2,500 ms.
    const double time = scene.PerFrame(1) / 1000;
    // Read before the wait, so that it covers the sharing and nothing that comes later.
    const double peak = Benchmark::PeakMemory();
    // Gives the scene time to release what the sharing used. The last column then shows what has
    // stayed.
    scene.Wait(60);
    scene.PerFrame(1);
    fmt::print("{:>24}{:>10.0f} ms{:>10.0f} MB{:>10.0f} MB\n", name, time, peak - before,
               Benchmark::PeakMemory(true) - before);
}

void MeasureSharing() {
    MainScene scene(Engine::DisplayMode::Offscreen);
    SkyCore::selection->SetSelectedObject(Sky::Objects::Instance().SkyObjectByAnyName("Saturn"));
    // Lets the scene settle on the new selection, so that its work does not fall into the first
    // row.
    scene.Wait(20);
    scene.PerFrame(10);
    auto& pictures = *scene.screen->GetNode()->Get<PictureSharing>();
    const auto screenshot = [&] { pictures.ShareScreenshot(Interface::SharingMode::Activity); };
    const auto panorama = [&] { pictures.Share360(); };

    fmt::print("{:>24}{:>13}{:>13}{:>13}\n", "", "time", "more memory", "a minute on");
    // An action that does nothing gives the cost of a plain frame, against which the other rows
    // are read.
    PrintCost("a frame", scene, [] {});
    // Quality 7 comes twice, so that its second rows show what a repetition costs when nothing
    // else changes.
    for (const int quality : {5, 6, 7, 7}) {
        Device::SetDynamicQuality(quality);
        // The change of quality gets time of its own, before PrintCost takes its baseline.
        scene.Wait(5);
        PrintCost(fmt::format("screenshot, quality {}", quality), scene, screenshot);
        PrintCost(fmt::format("panorama, quality {}", quality), scene, panorama);
    }
}

/// As many pictures as one likes, whose textures it counts.
class ManyPictures : public InfoGalleryProvider {
public:
    // Takes the names of packaged thumbnails as ids: "medium_x_320x180.webp" becomes "medium_x".
    // The order of a directory is unspecified, so which pictures are chosen may differ between
    // machines, and there are fewer than count if the folder holds fewer.
    explicit ManyPictures(size_t count)
        : InfoGalleryProvider(Service::Gallery::GalleryProvider::Instance()) {
        const std::string ending = "_320x180.webp";
        for (const auto& file : std::filesystem::directory_iterator(
                 Engine::Application::PackagedDataPath() / "Online/Gallery"))
            if (const std::string name = file.path().filename();
                name.starts_with("medium_") && name.ends_with(ending) && ids_.size() < count)
                ids_.push_back(name.substr(0, name.size() - ending.size()));
    }

    // Answers before it returns, and with the same list for whatever tag is asked.
    void MediaListByObjectTag(const std::string&,
                              std::function<void(const MediaIds&)> answer) override {
        answer(ids_);
    }
    MediaIds MediaListByObjectTag(const std::string&) const override { return ids_; }

    void GetTextureByMediaId(const std::string& mediaId, bool isThumb,
                             TextureUpdate update) override {
        // The base class does the loading, and the wrapper only records the texture before it
        // passes it on. It captures this, so the object must outlive answers that are still to
        // come.
        InfoGalleryProvider::GetTextureByMediaId(
            mediaId, isThumb, [=, this](const std::string& id, const auto& texture) {
                // It looks without keeping the texture.
                texture->Link()->AddHolder();
                // The pointer does not own the link's memory. Its deleter gives back the holder
                // added above, so the link can still be asked after its texture has gone.
                textures_.emplace_back(texture->Link(), [](auto* link) { link->RemoveHolder(); });
                update(id, texture);
            });
    }
    // Counts answers and not different pictures: an id that is answered twice counts twice.
    size_t Loaded() const { return textures_.size(); }
    // A link whose object has become null belongs to a texture that has been destroyed.
    size_t Alive() const {
        return std::ranges::count_if(textures_,
                                     [](const auto& link) { return link->object.load(); });
    }

private:
    MediaIds ids_;
    std::vector<std::shared_ptr<Engine::ObjectLink>> textures_;
};

/// The grid opens, and then one page after another is turned in the viewer.
void MeasureGallery(size_t count) {
    // Only the first 10 pages are timed, which makes 300 frames. The other 90 are turned to see
    // what stays in memory.
    constexpr int DrawnPages = 10, FramesForPage = 30;
    MainScene scene(Engine::DisplayMode::Offscreen);
    const auto pictures = std::make_shared<ManyPictures>(count);
    // Has to be in place before the info opens, so that the panel gets its pictures from here.
    InfoPanelParts::Current().Gallery = pictures;
    scene.screen->OpenInfo();
    auto& panel = *scene.screen->panelManager->GetPanel<InfoView>(true);
    scene.Wait(2);
    const double frame = scene.PerFrame(20) / 1000;
    // Waits for the first 8 pictures, or for all if count is smaller, and so needs at least that
    // many in the packaged folder.
    const double opening = Benchmark::Milliseconds([&] {
        panel.OnButtonClick("MenuGallery");
        while (pictures->Loaded() < std::min<size_t>(count, 8))
            scene.Step(1);
    });
    scene.Wait(1);
    panel.ShowBigGallery(0);
    scene.Wait(2);

    auto& pages = *Engine::Node::FindFirst<BigGalleryList>();
    // The textures alive with the viewer open and no page turned yet, to compare with those after
    // 100 pages.
    const size_t textures = pictures->Alive();
    const double memory = Benchmark::PeakMemory(true);
    std::vector<double> frames;
    for (int page = 1; page <= 100; ++page) {
        // The pages go round: with 8 pictures page 8 is item 0 again, and page 100 is item 4.
        pages.ScrollToItem(0, page % int(count), true);
        for (int i = 0; i < FramesForPage; ++i)
            if (page <= DrawnPages)
                frames.push_back(scene.PerFrame(1) / 1000);
            else
                scene.Step(1);
    }
    // After sorting, the middle element is the median of the 300 frames and the last one the
    // longest.
    std::ranges::sort(frames);
    fmt::print("{:>10}{:>10.0f} ms{:>10.0f} ms{:>10.0f} ms{:>10.0f} ms{:>10}{:>10}{:>7.0f} MB\n",
               count, opening, frame, frames[frames.size() / 2], frames.back(), textures,
               pictures->Alive(), Benchmark::PeakMemory() - memory);
}

const Benchmark::Group Group("pictures", "sharing the sky, and the pictures of an object", [] {
    MeasureSharing();
    // The headings are 13 wide where the rows print 10 digits and " ms", and 10 wide for 7 digits
    // and " MB".
    fmt::print("\n{:>10}{:>13}{:>13}{:>13}{:>13}{:>10}{:>10}{:>10}\n", "", "until they", "a frame",
               "while a page", "the longest", "textures", "after 100", "more");
    fmt::print("{:>10}{:>13}{:>13}{:>13}{:>13}{:>10}{:>10}{:>10}\n", "pictures", "are seen",
               "at rest", "turns", "of them", "", "pages", "memory");
    for (const size_t count : {8, 100})
        MeasureGallery(count);
});

}  // namespace
