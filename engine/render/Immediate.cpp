/*
 * Gathers corners one by one and draws them at once, with a material and matrices held in one
 * shared state. `Use` chooses the material and pass; `Begin` empties the list, colours and texture
 * coordinates stay for the vertices after them, and `End` turns quads into triangles, sends them
 * to the card and draws. `DrawMesh` uses the same material and matrices for a finished mesh. When
 * no frame is being drawn, or `Use` failed, the drawing calls return without effect. The state has
 * no lock.
 */
#include "engine/render/Immediate.h"

#include <vector>

#include "engine/core/Log.h"
#include "engine/render/ActiveTarget.h"
#include "engine/render/CardState.h"
#include "engine/render/DrawCosts.h"
#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/render/Painter.h"
#include "engine/render/SeenFrames.h"
#include "engine/runtime/Application.h"

namespace Engine::Immediate {

namespace {

struct Place {
    Matrix4x4 model = Matrix4x4::Identity;
    Matrix4x4 projection = Matrix4x4::Identity;
};

// Goes to the card just as it lies in memory. Whoever changes the members has to change the table
// in `MakeBuffer` too.
struct Corner {
    Vector3 position;
    Engine::Color color;
    Vector2 uv[2];
};

struct State {
    // Never empty, as `Now` relies on: `PopMatrix` leaves the last entry in place.
    std::vector<Place> places = std::vector<Place>(1);  // The last one holds.
    Ref<Material> material;
    int pass = 0;
    Shape shape = Quads;
    Corner next{{}, Engine::Color::White, {}};  // What the next vertex gets
    std::vector<Corner> corners;
    CardVertices vertices;
    CardBuffer buffer;
};

State& TheState() {
    // Never destroyed, so it can still be used while other statics are torn down at exit.
    static State& state = *new State;
    return state;
}

[[maybe_unused]] const bool Registered = [] {
    // Also lets go of the material, the vertex array and the buffer; `End` makes new ones when it
    // finds none.
    Application::OnReset([] { TheState() = {}; });
    return true;
}();

Place& Now() {
    return TheState().places.back();
}

void MakeBuffer(State& state) {
    uint32_t array, buffer;
    glCreateVertexArrays(1, &array);
    glCreateBuffers(1, &buffer);
    state.vertices = CardVertices(array);
    state.buffer = CardBuffer(buffer);
    glVertexArrayVertexBuffer(array, 0, buffer, 0, sizeof(Corner));
    struct Input {
        uint32_t number;
        int size;
        size_t offset;
    };
    // The numbers are the input locations that vertex shaders read from. The two texture
    // coordinates lie side by side in one array, hence the added size for the second.
    for (const Input& input :
         {Input{0, 3, offsetof(Corner, position)}, Input{3, 4, offsetof(Corner, color)},
          Input{4, 2, offsetof(Corner, uv)}, Input{5, 2, offsetof(Corner, uv) + sizeof(Vector2)}}) {
        glEnableVertexArrayAttrib(array, input.number);
        glVertexArrayAttribBinding(array, input.number, 0);
        glVertexArrayAttribFormat(array, input.number, input.size, GL_FLOAT, GL_FALSE,
                                  static_cast<uint32_t>(input.offset));
    }
}

// Two triangles for each four corners that run around.
std::vector<Corner> ToTriangles(const std::vector<Corner>& quads) {
    std::vector<Corner> triangles;
    // Corners that don't complete a quad are dropped: 10 corners make two quads, so 12 corners of
    // triangles.
    for (size_t i = 0; i + 3 < quads.size(); i += 4) {
        for (const int corner : {0, 1, 2, 2, 3, 0})
            triangles.push_back(quads[i + corner]);
    }
    return triangles;
}

// Points go through `matrix` first, then the stack's model, then its projection. The world matrix
// is `matrix` alone, without the stack's model.
Painter::Placement PlacementOf(const Place& place, const Matrix4x4& matrix) {
    Painter::Placement placement;
    placement.objectToClip = ToCardDepth(place.projection * place.model * matrix);
    placement.objectToWorld = matrix;
    return placement;
}

}  // namespace

void PushMatrix() {
    // Copies an element of the vector into the same vector, which `push_back` allows even when it
    // has to grow.
    TheState().places.push_back(Now());
}

void PopMatrix() {
    if (TheState().places.size() > 1)
        TheState().places.pop_back();
    else
        Log::Error("Immediate: PopMatrix without PushMatrix");
}

void LoadIdentity() {
    Now().model = Matrix4x4::Identity;
}

void MultMatrix(const Matrix4x4& matrix) {
    Now().model = Now().model * matrix;
}

void LoadOrtho() {
    LoadPixelMatrix(0, 1, 0, 1);
}

void LoadPixelMatrix(float left, float right, float bottom, float top) {
    // Replaces the model as well, so earlier `MultMatrix` calls no longer count and later ones
    // work within the new rectangle.
    Now() = {Matrix4x4::Identity, Matrix4x4::Ortho(left, right, bottom, top, -100, 100)};
}

void Viewport(const Rect& pixels) {
    ActiveTarget::ChooseViewport({Math::RoundToInt(pixels.x), Math::RoundToInt(pixels.y),
                                  Math::RoundToInt(pixels.width), Math::RoundToInt(pixels.height)});
}

void Clear(bool depth, bool colour, const Engine::Color& background) {
    if (!SeenFrames::Drawing())
        return;
    ActiveTarget::Bind();
    CardState::Current()->Clear(ActiveTarget::Get().viewport, colour ? &background : nullptr,
                                depth);
}

// Colour and coordinates go back to white and zero, so nothing carries over from the shape before.
// Material and matrices stay.
void Begin(Shape shape) {
    TheState().shape = shape;
    TheState().corners.clear();
    TheState().next = {{}, Engine::Color::White, {}};
}

void Color(const Engine::Color& color) {
    TheState().next.color = color;
}

void TexCoord(int unit, float x, float y) {
    // Every unit but 1 means the first pair.
    TheState().next.uv[unit == 1] = {x, y};
}

void Vertex(float x, float y, float z) {
    State& state = TheState();
    state.next.position = {x, y, z};
    state.corners.push_back(state.next);
}

void End() {
    State& state = TheState();
    if (!SeenFrames::Drawing() || !state.material || state.corners.empty())
        return;
    const DrawCosts::Scope costs(*state.material, "at once");
    if (!Painter::Use(*state.material, state.pass, PlacementOf(Now(), Matrix4x4::Identity)))
        return;
    if (!state.buffer)
        MakeBuffer(state);
    // The triangles are stored in the state, so both branches name a lasting vector and nothing is
    // copied for the reference.
    const std::vector<Corner>& corners =
        state.shape == Quads ? state.corners = ToTriangles(state.corners) : state.corners;
    glNamedBufferData(state.buffer.Get(), static_cast<GLsizeiptr>(corners.size() * sizeof(Corner)),
                      corners.data(), GL_STREAM_DRAW);
    CardState::Current()->SetVertices(state.vertices.Get());
    // Shapes have no back: their corners may run either way round.
    CardState::Current()->SetCull(0);
    glDrawArrays(state.shape == Lines ? GL_LINES : GL_TRIANGLES, 0,
                 static_cast<GLsizei>(corners.size()));
    ++Graphics::FrameWork().draws;
}

// Draws all submeshes with the one material and pass. `matrix` acts before those of the stack, and
// is the mesh's place in the world.
void DrawMesh(Mesh& mesh, const Matrix4x4& matrix) {
    State& state = TheState();
    if (!SeenFrames::Drawing() || !state.material)
        return;
    CardState::Current()->SetMirrored(false);
    const DrawCosts::Scope costs(*state.material, "at once");
    if (!Painter::Use(*state.material, state.pass, PlacementOf(Now(), matrix)))
        return;
    for (int i = 0; i < mesh.SubMeshCount(); ++i)
        mesh.Draw(i);
}

// The range of `pass` is tested before the program is asked for. On failure the material is
// cleared, so that `End` and `DrawMesh` draw nothing instead of using the one before.
bool Use(Material& material, int pass) {
    State& state = TheState();
    Shader* shader = material.GetShader();
    const bool usable = Graphics::HasContext() && shader && pass >= 0 &&
                        pass < shader->PassCount() && shader->Program(material.KeywordMask(), pass);
    state.material = usable ? &material : nullptr;
    state.pass = pass;
    return usable;
}

// Remembers the depth before its own entry. With 2 entries it pushes a third; if two more are
// pushed and forgotten, the destructor still cuts 5 back to 2. Had too many been popped, `resize`
// would fill up with identities.
Matrices::Matrices(const Matrix4x4& model, const Matrix4x4& projection)
    : depth_(TheState().places.size()) {
    TheState().places.push_back({model, projection});
}

Matrices::~Matrices() {
    TheState().places.resize(depth_);
}

}  // namespace Engine::Immediate
