#pragma once

#include <string>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

/// Ranks bodies by their distance before its camera draws: what is far away is drawn first. It
/// belongs on the node of the main camera.
class TransparentSorter : public Engine::Component {
    ENGINE_CLASS(TransparentSorter)
public:
    struct TransparentOrderInfo {
        int order = 0;  // 0 is the farthest
    };

    class ISortHelperObject {
    public:
        virtual ~ISortHelperObject() = default;
        virtual void OnTransparentSort(const TransparentOrderInfo& info) = 0;
        virtual bool isActiveAndEnabled() const = 0;
        virtual Engine::Node* transform() const = 0;
    };

    struct SortHelper {
        ISortHelperObject* go = nullptr;
        float sqrMagnitude = 0;  // the sort value
        std::string methodName;
        float shift = 0;  // squared
    };

    std::vector<SortHelper> list;

    /// Objects are ranked until they are removed, active or not. One that is `shift` units nearer
    /// than its centre is drawn later.
    void AddObject(ISortHelperObject* go, const std::string& methodName, float shift = 0);
    void RemoveObject(ISortHelperObject* go);
    void RemoveObject(ISortHelperObject* go, const std::string& methodName);

    void OnPreCull(Engine::Camera& camera) override;
};

}  // namespace Corvane::Sky
