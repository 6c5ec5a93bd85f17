#pragma once

#include <array>
#include <vector>

#include "engine/render/CardName.h"
#include "engine/render/Mesh.h"

namespace Engine {

/// A mesh on the card: one buffer for each stream, and one with the indices of all submeshes.
class Mesh::Card {
public:
    Card();

    uint64_t Context() const { return context_; }
    /// Only what has changed.
    void Send(Mesh& mesh);
    void Draw(int subMesh) const;

private:
    template <class T>
    void SendStream(Mesh& mesh, Stream stream, const std::vector<T>& values, const T& missing);
    void SendIndices(Mesh& mesh);

    struct Range {
        size_t first;
        size_t count;
    };

    uint64_t context_;
    CardVertices vertices_;
    std::array<CardBuffer, StreamCount> streams_;
    CardBuffer indices_;
    std::vector<Range> ranges_;
};

}  // namespace Engine
