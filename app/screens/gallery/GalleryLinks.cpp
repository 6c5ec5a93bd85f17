// Joins the gallery with the information panel.

#include "app/screens/gallery/InfoGalleryProvider.h"
#include "app/screens/info/InfoPanelParts.h"
#include "engine/runtime/Runtime.h"

namespace Corvane::Kelvara2 {

namespace {

[[maybe_unused]] const bool installed = Engine::Runtime::AtStart([](const Engine::Options&) {
    InfoPanelParts::Current().Gallery =
        std::make_shared<InfoGalleryProvider>(Service::Gallery::GalleryProvider::Instance());
});

}  // namespace

}  // namespace Corvane::Kelvara2
