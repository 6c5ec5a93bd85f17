/*
 * Keeps the enabled lights in the order they were enabled, so that the one on longest is given
 * out, and the next takes over when it goes.
 */
#include "engine/render/Light.h"

#include <vector>

namespace Engine {

ENGINE_REGISTER(Light, "Light")

void Light::Describe(ClassBuilder<Light>& c) {
    c.Field("color", &Light::Color).Field("intensity", &Light::Intensity);
}

namespace {

std::vector<Light*>& List() {
    static std::vector<Light*>& list = *new std::vector<Light*>;
    return list;
}

}  // namespace

Light* Light::First() {
    return List().empty() ? nullptr : List().front();
}

void Light::OnEnable() {
    List().push_back(this);
}

void Light::OnDisable() {
    std::erase(List(), this);
}

}  // namespace Engine
