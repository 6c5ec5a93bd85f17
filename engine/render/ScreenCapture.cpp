/*
 * Collects requests for pictures and answers them together from one finished frame. `Request` has
 * the frame drawn and queues the path with its callback; `Write` reads the pixels back and encodes
 * them once, then saves the same PNG under each queued path. The script command takes this way
 * too, polling until its callback has left a path.
 */
#include "engine/render/ScreenCapture.h"

#include <cstdio>
#include <exception>
#include <memory>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/SeenFrames.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Script.h"

namespace Engine::ScreenCapture {

namespace {

struct Wanted {
    std::filesystem::path file;
    std::function<void(const std::filesystem::path&)> done;
};

std::vector<Wanted>& Requests() {
    static std::vector<Wanted>& requests = *new std::vector<Wanted>;
    return requests;
}

// Waits for the picture and prints where it lies.
const ScriptCommand Shot("shot FILE", [](const ScriptValues& values) -> ScriptAction {
    // Shared, because the callback and the returned action both outlive this lambda. Unset means
    // still waiting, an empty path means failure.
    const auto written = std::make_shared<std::optional<std::filesystem::path>>();
    Request(values.Text("FILE"), [written](const std::filesystem::path& file) { *written = file; });
    return [written] {
        if (!*written)
            return false;
        if ((*written)->empty())
            throw std::runtime_error("there is no picture");
        std::puts((*written)->c_str());
        std::fflush(stdout);
        return true;
    };
});

bool WritePng(const std::string& png, const std::filesystem::path& file) {
    try {
        if (!png.empty())
            Files::WriteAtomically(file, png);
        return !png.empty();
    } catch (const std::exception& error) {
        Log::Exception("Screen capture", error);
        return false;
    }
}

}  // namespace

void Request(const std::filesystem::path& file,
             std::function<void(const std::filesystem::path&)> done) {
    if (Graphics::HasContext()) {
        SeenFrames::Show();
        // An absolute `file` replaces the folder, as `/` does with paths.
        Requests().push_back({Application::PersistentDataPath() / file, std::move(done)});
        return;
    }
    Log::Error("Screen capture: nothing is drawn without a display");
    if (done)
        done({});
}

void Write(RenderTarget& screen) {
    if (Requests().empty())
        return;
    // What lies behind the window doesn't show through: no alpha.
    const Ref<Texture2D> picture =
        Make<Texture2D>(screen.Width(), screen.Height(), TextureFormat::RGB24, false);
    // `ReadPixels` takes from the active target; null makes that the screen.
    RenderTarget::SetActive(nullptr);
    picture->ReadPixels(
        {0, 0, static_cast<float>(screen.Width()), static_cast<float>(screen.Height())}, 0, 0);
    const std::string png = picture->EncodePng();
    // The queue is emptied before the callbacks run, so a request made inside one waits for the
    // next `Write` and doesn't change the vector under the loop.
    for (const auto& [file, done] : std::exchange(Requests(), {})) {
        const bool written = WritePng(png, file);
        if (done)
            done(written ? file : std::filesystem::path());
    }
}

}  // namespace Engine::ScreenCapture

void Engine::Application::CaptureScreen(const std::filesystem::path& file) {
    ScreenCapture::Request(file);
}
