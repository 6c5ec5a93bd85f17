#include "engine/audio/AudioListener.h"

#include <algorithm>
#include <vector>

#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(AudioListener, "AudioListener")
void AudioListener::Describe(ClassBuilder<AudioListener>&) {}

namespace {

std::vector<AudioListener*> listeners;  // the active ones, in the order in which they came

/// By name: sounds can do without the drawing part of the engine.
bool IsOnCamera(const AudioListener* listener) {
    const auto& components = listener->GetNode()->Components();
    return std::any_of(components.begin(), components.end(), [](const Component* component) {
        const ClassInfo* info = Classes::Find(typeid(*component));
        return info && info->FullName() == "Camera";
    });
}

}  // namespace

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
    std::erase(listeners, this);
}

}  // namespace Engine
