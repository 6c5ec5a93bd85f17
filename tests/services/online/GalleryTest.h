/*
 * Sets up a complete run of a program around the gallery: a package folder with lists, a document
 * and pictures, a temporary data and cache folder, and a local HTTP server. Tests add packaged or
 * served files, switch the server on with UseServer and step the runtime to get answers. StartAnew
 * replaces the runtime but keeps the folders, so a test can check what one run leaves for the
 * next.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>
#include <string>

#include "engine/render/ImageCodec.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Settings.h"
#include "foundation/threads/Dispatcher.h"
#include "services/online/GalleryProvider.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"

/// A program that comes with one picture, "mars", in two sizes. It has no server until a test says
/// so.
class GalleryTest : public testing::Test {
protected:
    GalleryTest() {
        StartAnew();
        Package("tags", R"({"rows": [{"key": "Mars", "id": "folder_2_planets/mars"}]})");
        Package("folders", R"({"rows": [
            {"key": "a1", "value": "Mars", "id": "folder_2_planets/mars"}]})");
        // The folder's id contains a slash, so its list is stored under the encoded name. The row
        // with the number 7 is there to be skipped.
        Package("planets%2Fmars", R"({"rows": [{"id": "mars"}, {"id": 7}]})");
        Package("mars", Document("mars"));
        Package("mars_32x18.png", Picture(32, 18));
        Package("mars_128x72.png", Picture(128, 72));
    }

    /// Ends the run. The next one finds what was kept.
    void StartAnew() {
        // The old run has to end before the folders are set; emplace alone would end it only
        // afterwards.
        runtime_.reset();
        Engine::Application::SetFolders(
            {.content = packaged_, .data = folder_ / "data", .cache = folder_ / "cache"});
        runtime_.emplace();
        Corvane::Dispatcher::Instance()->Ensure();
    }
    void Package(const std::string& name, const std::string& bytes) {
        content_.Write("data/Online/Gallery/" + name, bytes);
    }
    std::string Kept(const std::string& name) { return folder_ / ("cache/Gallery/" + name); }
    void UseServer() { Engine::Settings::Set("ServerURL", server_.Url()); }

    void ServePicture(const std::string& path) {
        server_.Serve(path, Picture(32, 18), {{"Content-Type", "image/png"}});
    }

    static std::string Document(const std::string& id) {
        return R"({"_id": ")" + id + R"(", "data": {"name": "A picture"}, "_attachments": {
            "32x18": {"content_type": "image/png"}, "128x72": {"content_type": "image/png"}}})";
    }
    static std::string Picture(int width, int height) {
        Engine::ImageCodec::Image image;
        image.width = width;
        image.height = height;
        // Four bytes for each pixel, so 32 x 18 takes 2304 bytes. The cast comes first to make the
        // whole product a size_t.
        image.pixels.resize(size_t(width) * height * 4, std::byte(200));
        return EncodePng(image);
    }

    const TemporaryFolder folder_;
    const ContentFolder content_{"data"};
    // Must stay below content_: members are built in this order, and DataPath is read once
    // content_ exists.
    const std::filesystem::path packaged_ = Engine::Application::DataPath();
    HttpTestServer server_;
    // Declared after the folders and the server, so it is destroyed before them.
    std::optional<Engine::Runtime> runtime_;
    Corvane::Service::Gallery::GalleryProvider& Gallery() {
        return Corvane::Service::Gallery::GalleryProvider::Instance();
    }
};
