/*
 * Gives registered objects their drawing order just before the camera culls. Each pass measures
 * all entries anew from the camera's position, sorts them from far to near and tells each object
 * its index. Entries hold plain pointers, so an object must be removed before it is destroyed.
 */
#include "sky/render/bodies/TransparentSorter.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/scene/Node.h"

ENGINE_REGISTER(Corvane::Sky::TransparentSorter, "Corvane.Sky.TransparentSorter")

namespace Corvane::Sky {

void TransparentSorter::Describe(Engine::ClassBuilder<TransparentSorter>&) {}

void TransparentSorter::AddObject(ISortHelperObject* go, const std::string& methodName,
                                  float shift) {
    // The squared shift is later taken from the squared distance, which saves a root: distance 10
    // with shift 6 gives 100 - 36 = 64, the rank of an unshifted object at 8.
    list.push_back({go, 0, methodName, shift * shift});
}

void TransparentSorter::RemoveObject(ISortHelperObject* go) {
    std::erase_if(list, [&](const SortHelper& helper) { return helper.go == go; });
}

void TransparentSorter::RemoveObject(ISortHelperObject* go, const std::string& methodName) {
    std::erase_if(list, [&](const SortHelper& helper) {
        return helper.go == go && helper.methodName == methodName;
    });
}

void TransparentSorter::OnPreCull(Engine::Camera& camera) {
    const Engine::Vector3 eye = camera.GetNode()->Position();
    for (SortHelper& helper : list)
        helper.sqrMagnitude = (eye - helper.go->transform()->Position()).SqrLength() - helper.shift;
    std::sort(list.begin(), list.end(), [](const SortHelper& a, const SortHelper& b) {
        return a.sqrMagnitude > b.sqrMagnitude;
    });
    for (size_t i = 0; i < list.size(); ++i)
        list[i].go->OnTransparentSort({int(i)});
}

}  // namespace Corvane::Sky
