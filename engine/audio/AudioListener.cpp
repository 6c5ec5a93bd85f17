/*
 * Tracks the enabled listeners and picks the one that counts: the first whose node also has a
 * Camera, otherwise the one enabled earliest.
 */
#include "engine/audio/AudioListener.h"

#include <algorithm>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(AudioListener, "AudioListener")
void AudioListener::Describe(ClassBuilder<AudioListener>&) {}

namespace {

std::vector<AudioListener*> listeners;  // the active ones, in the order in which they came

bool IsOnCamera(const AudioListener* listener) {
    return listener->GetNode()->Get<Camera>() != nullptr;
}

}  // namespace

// Chosen anew at each call; null when no listener is enabled.
AudioListener* AudioListener::Current() {
    const auto onCamera = std::find_if(listeners.begin(), listeners.end(), IsOnCamera);
    if (onCamera != listeners.end())
        return *onCamera;
    return listeners.empty() ? nullptr : listeners.front();
}

void AudioListener::OnEnable() {
    listeners.push_back(this);
}

void AudioListener::OnDisable() {
    // The list holds plain pointers, so a listener must leave it before it is destroyed.
    std::erase(listeners, this);
}

}  // namespace Engine
