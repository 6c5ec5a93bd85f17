/*
 * Copies a mesh's streams and triangles into buffers on the card and draws one submesh at a time.
 * Send has to come first: it passes over streams whose bit in changed_ is clear, then joins the
 * indices of the submeshes in one buffer and notes where each begins. Draw relies on those notes
 * and on the vertex array that the constructor made. A stream's enum value serves as attribute
 * number, as binding and as place in streams_, so the three stay in step.
 */
#include "engine/render/MeshCard.h"

#include <type_traits>

#include "engine/render/CardState.h"
#include "engine/render/Graphics.h"

namespace Engine {

// The sizes double as strides and, divided by 4, as numbers of floats, so padding in one of these
// types would garble the attributes.
static_assert(sizeof(Vector2) == 8 && sizeof(Vector3) == 12 && sizeof(Vector4) == 16 &&
              sizeof(Color) == 16 && sizeof(Color32) == 4);

namespace {

// The buffer keeps its name, so the vertex array needs no new binding afterwards.
void Fill(uint32_t buffer, const void* data, size_t bytes, bool dynamic) {
    // A new store each time: the card may still be drawing from the old one.
    glNamedBufferData(buffer, static_cast<GLsizeiptr>(bytes), data,
                      dynamic ? GL_STREAM_DRAW : GL_STATIC_DRAW);
    Graphics::FrameWork().uploaded += static_cast<int64_t>(bytes);
}

CardBuffer MakeBuffer() {
    uint32_t name;
    glCreateBuffers(1, &name);
    return CardBuffer(name);
}

}  // namespace

Mesh::Card::Card() : context_(CardContext()) {
    uint32_t name;
    glCreateVertexArrays(1, &name);
    vertices_ = CardVertices(name);
}

template <class T>
void Mesh::Card::SendStream(Mesh& mesh, Stream stream, const std::vector<T>& values,
                            const T& missing) {
    if (!(mesh.changed_ >> stream & 1))
        return;
    const uint32_t array = vertices_.Get();
    if (values.empty()) {
        glDisableVertexArrayAttrib(array, stream);  // Reads the context's constants instead.
        return;
    }
    CardBuffer& buffer = streams_[stream];
    if (!buffer) {
        buffer = MakeBuffer();
        // The layout is set once, with the buffer: the 12 bytes of a Vector3 give 3 floats, while
        // a Color32 gives 4 bytes that the card scales from 0..255 to 0..1.
        constexpr bool bytes = std::is_same_v<T, Color32>;
        glVertexArrayAttribBinding(array, stream, stream);
        glVertexArrayAttribFormat(array, stream, bytes ? 4 : sizeof(T) / 4,
                                  bytes ? GL_UNSIGNED_BYTE : GL_FLOAT, bytes, 0);
        glVertexArrayVertexBuffer(array, stream, buffer.Get(), 0, sizeof(T));
    }
    glEnableVertexArrayAttrib(array, stream);
    const size_t count = mesh.vertices_.size();
    if (values.size() >= count) {
        Fill(buffer.Get(), values.data(), count * sizeof(T), mesh.dynamic_);
        return;
    }
    std::vector<T> filled = values;
    filled.resize(count, missing);
    Fill(buffer.Get(), filled.data(), count * sizeof(T), mesh.dynamic_);
}

void Mesh::Card::SendIndices(Mesh& mesh) {
    if (!mesh.indicesChanged_)
        return;
    if (!indices_) {
        indices_ = MakeBuffer();
        glVertexArrayElementBuffer(vertices_.Get(), indices_.Get());
    }
    // Submeshes of 6 and 3 indices give {0, 6} and {6, 3}; Draw then starts the second at byte 24.
    ranges_.clear();
    size_t total = 0;
    for (const auto& triangles : mesh.subMeshes_) {
        ranges_.push_back({total, triangles.size()});
        total += triangles.size();
    }
    if (ranges_.size() == 1) {
        Fill(indices_.Get(), mesh.subMeshes_[0].data(), total * sizeof(int), mesh.dynamic_);
        return;
    }
    std::vector<int> all;
    all.reserve(total);
    for (const auto& triangles : mesh.subMeshes_)
        all.insert(all.end(), triangles.begin(), triangles.end());
    Fill(indices_.Get(), all.data(), total * sizeof(int), mesh.dynamic_);
}

void Mesh::Card::Send(Mesh& mesh) {
    SendStream(mesh, Position, mesh.vertices_, {});
    SendStream(mesh, Normal, mesh.normals_, {0, 0, 1});
    SendStream(mesh, Tangent, mesh.tangents_, {1, 0, 0, 1});
    // SendStream sets the layout only for a buffer it makes, so floats put into one laid out for
    // bytes would be misread.
    if (mesh.changed_ >> ColorStream & 1)
        streams_[ColorStream] = {};  // The kind of colours may have changed.
    if (mesh.colors32_.empty())
        SendStream(mesh, ColorStream, mesh.colors_, Color::White);
    else
        SendStream(mesh, ColorStream, mesh.colors32_, {255, 255, 255, 255});
    SendStream(mesh, Uv1Stream, mesh.uv_, {});
    SendStream(mesh, Uv2Stream, mesh.uv2_, {});
    SendIndices(mesh);
    mesh.changed_ = 0;
    mesh.indicesChanged_ = false;
}

// ranges_ is as old as the last Send, so subMesh must be one that the mesh had then.
void Mesh::Card::Draw(int subMesh) const {
    const Range& range = ranges_[subMesh];
    CardState::Current()->SetVertices(vertices_.Get());
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(range.count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(range.first * sizeof(int)));
    ++Graphics::FrameWork().draws;
    Graphics::FrameWork().triangles += static_cast<int64_t>(range.count / 3);
}

}  // namespace Engine
