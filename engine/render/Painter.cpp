/*
 * Puts the card into the state for one material pass and draws meshes with it. Draw goes through a
 * material's passes; for each, Use binds the active target, chooses the program, sets blend,
 * depth, cull and stencil, then hands over the surroundings, the placement and the material's
 * values. The target must be set in ActiveTarget and the camera's values written to Current()
 * beforehand, since both are read afresh in each Use. The surroundings, the quad and the copy
 * material are shared by all callers until the application resets.
 */
#include "engine/render/Painter.h"

#include "engine/render/ActiveTarget.h"
#include "engine/render/CardState.h"
#include "engine/render/DrawCosts.h"
#include "engine/render/ShaderProgram.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Time.h"

namespace Engine::Painter {

namespace {

// State that outlives single draws. A reset assigns a fresh one: the surroundings go back to their
// defaults, and the quad and the copy material are let go and made again at their next use.
struct Kept {
    Surroundings surroundings;
    Ref<Mesh> targetQuad;
    Ref<Material> copy;
    const PropertyValue* projectionQuality = &GlobalValue("_ProjectionQuality");
};

// Allocated once and never deleted, so no destructor lets go of the mesh and the material while
// the program ends.
Kept& TheKept() {
    static Kept& kept = *new Kept;
    return kept;
}

[[maybe_unused]] const bool Registered = [] {
    Application::OnReset([] { TheKept() = {}; });
    return true;
}();

// A negative property means that the shader fixed the value itself; otherwise the number is read
// from the material now, so changing that property changes the state at the next Use.
int StateOf(const StateValue& state, const Material& material) {
    return state.property < 0 ? state.value : material.ValueInUse(state.property).integer;
}

// Index 0 and anything outside 1 to 8 give GL_ALWAYS, so a wrong number in a material can't read
// past the table. For example 4 gives GL_LEQUAL.
GLenum Compare(int comparison) {
    constexpr GLenum names[] = {GL_ALWAYS,  GL_NEVER,    GL_LESS,   GL_EQUAL, GL_LEQUAL,
                                GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
    return comparison > 0 && comparison < 9 ? names[comparison] : GL_ALWAYS;
}

// The card's depth grows towards the camera.
GLenum CompareDepth(int comparison) {
    // Only comparisons with a direction are turned round: 4 is GL_LEQUAL in Compare and becomes
    // GL_GEQUAL here. Equal, not equal, never and always mean the same either way. The stencil has
    // no such direction and uses Compare itself.
    switch (Compare(comparison)) {
        case GL_LESS:
            return GL_GREATER;
        case GL_LEQUAL:
            return GL_GEQUAL;
        case GL_GREATER:
            return GL_LESS;
        case GL_GEQUAL:
            return GL_LEQUAL;
        default:
            return Compare(comparison);
    }
}

CardState::Blend BlendOf(const ShaderPass& pass, const Material& material) {
    switch (static_cast<BlendMode>(StateOf(pass.blend, material))) {
        // Source alpha 0.5 over a target alpha of 0.5 leaves 0.5 * 1 + 0.5 * (1 - 0.5) = 0.75.
        case BlendMode::Alpha:
            // Alpha gathers up so that the picture can be laid over another one later.
            return {true, GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA};
        case BlendMode::Premultiplied:
            return {true, GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA};
        // Colour is added in proportion to its alpha, while the factors zero and one leave the
        // target's alpha as it was.
        case BlendMode::Additive:
            return {true, GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE};
        case BlendMode::Factors: {
            const auto factor = [&](int i) {
                return BlendFactor(StateOf(pass.factors[i], material));
            };
            return {true, factor(0), factor(1), factor(2), factor(3)};
        }
        default:
            return {};
    }
}

void SetStates(const ShaderPass& pass, const Material& material) {
    CardState& card = *CardState::Current();
    card.SetBlend(BlendOf(pass, material));
    const int depthTest = StateOf(pass.depthTest, material);
    const bool depthOff = depthTest == static_cast<int>(Comparison::Off);
    // With the test off depth isn't written either, whatever depthWrite says.
    card.SetDepth({CompareDepth(depthTest), !depthOff && StateOf(pass.depthWrite, material) != 0});
    switch (static_cast<CullMode>(StateOf(pass.cull, material))) {
        case CullMode::Front:
            card.SetCull(GL_FRONT);
            break;
        case CullMode::Back:
            card.SetCull(GL_BACK);
            break;
        default:
            card.SetCull(0);
    }
    const int stencilCompare = StateOf(pass.stencilCompare, material);
    // The default state is set rather than skipped, because the stencil of an earlier pass would
    // otherwise stay in force.
    if (!pass.stencil || stencilCompare == static_cast<int>(Comparison::Off))
        return card.SetStencil({});
    card.SetStencil({true, Compare(stencilCompare), StateOf(pass.stencilReference, material),
                     static_cast<uint32_t>(StateOf(pass.stencilReadMask, material)),
                     static_cast<uint32_t>(StateOf(pass.stencilWriteMask, material)),
                     StencilOperation(StateOf(pass.stencilFail, material)),
                     StencilOperation(StateOf(pass.stencilDepthFail, material)),
                     StencilOperation(StateOf(pass.stencilPass, material))});
}

// Where the camera stands in the object's own coordinates.
Vector3 CameraIn(const Placement& placement) {
    // With a node the matrix is taken relative to the camera, so the camera is its origin and the
    // zero point is what gets transformed back. Without one the plain matrix is inverted: an
    // object moved to x = 10 sees a camera at x = 12 at x = 2.
    const DoubleVector& camera = Current().cameraPosition;
    if (placement.node)
        return placement.node->LocalToWorld(camera).Inverse().TransformPoint({});
    const Vector3 position{static_cast<float>(camera.x), static_cast<float>(camera.y),
                           static_cast<float>(camera.z)};
    return placement.objectToWorld.Inverse().TransformPoint(position);
}

void SetPlacement(ShaderProgram& program, const Placement& placement) {
    using P = ShaderProgram;
    program.Set(P::ObjectToClip, placement.objectToClip.Data());
    // The world matrix and its inverse cost time, so they are worked out only for programs that
    // read them. A node takes precedence over placement.objectToWorld.
    const bool toWorld = program.Uses(P::ObjectToWorld), toObject = program.Uses(P::WorldToObject);
    if (toWorld || toObject) {
        const Matrix4x4 matrix =
            placement.node ? placement.node->LocalToWorld() : placement.objectToWorld;
        if (toWorld)
            program.Set(P::ObjectToWorld, matrix.Data());
        if (toObject)
            program.Set(P::WorldToObject, matrix.Inverse().Data());
    }
    if (program.Uses(P::CameraPositionInObject)) {
        const Vector3 position = CameraIn(placement);
        program.Set(P::CameraPositionInObject, &position.x);
    }
}

void SetSurroundings(ShaderProgram& program) {
    using P = ShaderProgram;
    const Surroundings& current = Current();
    program.Set(P::WorldToView, current.worldToView.Data());
    const float camera[] = {static_cast<float>(current.cameraPosition.x),
                            static_cast<float>(current.cameraPosition.y),
                            static_cast<float>(current.cameraPosition.z)};
    program.Set(P::CameraPosition, camera);
    // Vectors and colours go over as a pointer to their first component, so their floats must lie
    // one after the other.
    program.Set(P::LightDirection, &current.lightDirection.x);
    program.Set(P::LightColor, &current.lightColor.r);
    program.Set(P::Taps01, &current.taps01.x);
    program.Set(P::Taps23, &current.taps23.x);
    const auto& area = ActiveTarget::Get().viewport;
    // The size is counted in units of pixelSize: a viewport 1920 wide with pixelSize 2 gives 960
    // and 1/960.
    const float width = static_cast<float>(area.width) / current.pixelSize;
    const float height = static_cast<float>(area.height) / current.pixelSize;
    const float size[] = {width, height, 1 / width, 1 / height};
    program.Set(P::TargetSize, size);
    const float now = static_cast<float>(Time::Now());
    program.Set(P::FrameTime, &now);
    const float sceneTime = static_cast<float>(Time::SinceSceneLoad());
    program.Set(P::SceneTime, &sceneTime);
    program.SetInteger(P::ProjectionQuality, TheKept().projectionQuality->integer);
}

}  // namespace

Surroundings& Current() {
    return TheKept().surroundings;
}

// Returns false before it binds the target or sets any state; after true, the caller can draw at
// once.
bool Use(Material& material, int pass, const Placement& placement) {
    Shader* shader = material.GetShader();
    if (!shader || pass < 0 || pass >= shader->PassCount())
        return false;
    ShaderProgram* program = shader->Program(material.KeywordMask(), pass);
    if (!program)
        return false;
    ActiveTarget::Bind();
    CardState::Current()->SetProgram(program->Name());
    SetStates(shader->Pass(pass), material);
    SetSurroundings(*program);
    SetPlacement(*program, placement);
    const auto& properties = shader->Properties();
    // One index serves three lists: the shader's properties, the program's places and the
    // material's values. They must keep the same order.
    for (size_t i = 0; i < properties.size(); ++i)
        program->Set(static_cast<int>(i), properties[i], material.ValueInUse(static_cast<int>(i)));
    return true;
}

// Without a shader there are no passes and nothing is drawn. A pass that Use refuses is skipped,
// and the later ones still run.
void Draw(Mesh& mesh, int subMesh, Material& material, const Placement& placement) {
    const int passes = material.GetShader() ? material.GetShader()->PassCount() : 0;
    for (int pass = 0; pass < passes; ++pass) {
        if (Use(material, pass, placement))
            mesh.Draw(subMesh);
    }
}

void DrawOverTarget(Material& material, int pass) {
    Ref<Mesh>& quad = TheKept().targetQuad;
    if (!quad)
        quad = Mesh::Quad({0, 0, 1, 1});
    Placement placement;
    // The range 0 to 1 in x and y fills the viewport exactly, and the quad's plane lies well
    // inside the depth range of -100 to 100.
    placement.objectToClip = ToCardDepth(Matrix4x4::Ortho(0, 1, 0, 1, -100, 100));
    // An earlier draw may have left the mirrored state on, which doesn't suit this quad.
    CardState::Current()->SetMirrored(false);
    const DrawCosts::Scope costs(material, "over a target");
    if (Use(material, pass, placement))
        quad->Draw(0);
}

// All callers get the same material, so whoever sets a texture in it has to put the former one
// back.
Material& CopyMaterial() {
    Ref<Material>& copy = TheKept().copy;
    if (!copy)
        copy = Make<Material>(Shader::Find("Engine/Copy"));
    return *copy;
}

}  // namespace Engine::Painter
