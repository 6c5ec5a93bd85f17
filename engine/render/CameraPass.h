#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/render/ActiveTarget.h"
#include "engine/render/Camera.h"
#include "engine/render/ViewTransform.h"
#include "engine/scene/Hooks.h"

namespace Engine {

class Material;
class Mesh;
class MeshRenderer;

/// One camera draws once. Passes may run inside hooks of others: each leaves behind what it found.
/// Without a context all hooks run, and nothing is drawn.
class CameraPass {
public:
    explicit CameraPass(Camera& camera);
    ~CameraPass();

    void Run();

    static Camera* Current() { return current_ ? &current_->camera_ : nullptr; }

private:
    struct Item {
        int queue;
        double depth;  // Larger ones come first; 0 where the order doesn't matter.
        int place;     // In the node tree
        int slot;
        int subMesh;
        int coarseness;
        Mesh* mesh;
        Material* material;
        const Node* node;
    };
    struct Lists {
        std::vector<MeshRenderer*> visible;
        std::vector<Item> items;
    };

    void Draw();
    void FindVisible();
    bool Sees(const MeshRenderer& renderer) const;
    void CallWillRender();
    void OpenTarget();
    void UseTarget();
    ActiveTarget::State TargetOfCamera() const;
    void CallPreRender();
    void CollectItems();
    void DrawItems();
    void DrawItem(const Item& item);
    void DrawCoarsely(std::span<const Item> items);
    void CallImageHooks();

    /// The components on the camera's node that override the hook and are switched on.
    std::vector<Component*> Hooked(Hook hook) const;

    static inline CameraPass* current_ = nullptr;
    static std::vector<Lists>& SpareLists();

    Camera& camera_;
    CameraPass* outer_ = nullptr;
    std::optional<ViewTransform> view_;
    CardState::Area area_;        // The camera's rectangle on its target
    ActiveTarget::State target_;  // Where the pass draws
    Ref<RenderTarget> image_;     // That, when a hook brings the picture to the camera's target
    Lists lists_;
};

}  // namespace Engine
