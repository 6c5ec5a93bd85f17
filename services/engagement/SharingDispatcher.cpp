/*
 * Turns the device's answers about sharing, which arrive as texts, into events of `Sharing`. The
 * callback for each way of sharing adds its own mode and hands the text to `Report`, which logs,
 * parses and raises `onSharingFinished`. An answer about the store ends in the log.
 */
#include "services/engagement/SharingDispatcher.h"

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "foundation/texts/NumberOf.h"
#include "services/engagement/Sharing.h"

namespace Corvane::Interface {

ENGINE_REGISTER(SharingDispatcher, "Corvane.Interface.SharingDispatcher")

void SharingDispatcher::Describe(Engine::ClassBuilder<SharingDispatcher>&) {}

namespace {

// "1" becomes SharingResult(1). The message puts the text in quotes, so that an empty answer can
// be seen in it.
SharingResult Parse(const std::string& text) {
    if (const auto number = NumberOf<int16_t>(text))
        return SharingResult(*number);
    throw Engine::FormatError("SharingDispatcher: expected a number, got \"" + text + "\"");
}

void Report(Sharing* sharing, const char* name, SharingMode mode, const std::string& result) {
    Engine::Log::Info(name);
    // Parsed before the pointer is looked at: a text that is no number throws even when `sharing`
    // is null and nobody would hear of the result.
    const SharingResult parsed = Parse(result);
    if (sharing)
        sharing->onSharingFinished.Raise(mode, parsed);
}

}  // namespace

void SharingDispatcher::SharingEmailCallback(const std::string& result) {
    Report(sharing, "SharingEmailCallback", SharingMode::Email, result);
}

void SharingDispatcher::SharingTwitterCallback(const std::string& result) {
    Report(sharing, "SharingTwitterCallback", SharingMode::Twitter, result);
}

void SharingDispatcher::SharingFacebookCallback(const std::string& result) {
    Report(sharing, "SharingFacebookCallback", SharingMode::Facebook, result);
}

void SharingDispatcher::SharingInstagramCallback(const std::string& result) {
    Report(sharing, "SharingInstagramCallback", SharingMode::Instagram, result);
}

void SharingDispatcher::SharingGalleryCallback(const std::string& result) {
    Report(sharing, "SharingGalleryCallback", SharingMode::Gallery, result);
}

void SharingDispatcher::SharingActivityCallback(const std::string& result) {
    Report(sharing, "SharingActivityCallback", SharingMode::Activity, result);
}

void SharingDispatcher::OpenStoreCallback(const std::string&) {
    Engine::Log::Info("OpenStoreCallback");
}

}  // namespace Corvane::Interface
