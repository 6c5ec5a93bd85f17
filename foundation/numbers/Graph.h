#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace Corvane::MathLib {

/// Vertices and arcs between them, such as the stars and lines of a constellation's figure.
template <class T>
class Graph {
public:
    using Arc = std::pair<T, T>;

    std::vector<T> vertices;
    std::vector<Arc> arcs;

    /// Empty, with room for n vertices.
    explicit Graph(int n) { vertices.reserve(static_cast<size_t>(n)); }
    explicit Graph(std::vector<T> vertices, std::vector<Arc> arcs = {})
        : vertices(std::move(vertices)), arcs(std::move(arcs)) {}
    /// With the vertices that the arcs name, in their order.
    explicit Graph(std::vector<Arc> arcs) : arcs(std::move(arcs)) {
        for (const auto& [from, to] : this->arcs) {
            AddNew(from);
            AddNew(to);
        }
    }

    /// The vertices that arcs lead to (direction above 0), come from (below 0), or both (0).
    /// One for each arc, in the order of the arcs.
    template <class Equal = std::equal_to<T>>
    std::vector<T> Neighbour(const T& vertex, int directionTo, Equal equal = {}) const {
        std::vector<T> neighbours;
        for (const auto& [from, to] : arcs) {
            if (directionTo >= 0 && equal(from, vertex))
                neighbours.push_back(to);
            if (directionTo <= 0 && equal(to, vertex))
                neighbours.push_back(from);
        }
        return neighbours;
    }

    /// For logs; `text` names a vertex.
    std::string ToString(const std::function<std::string(const T&)>& text) const {
        std::string lines = "[Graph]\nvertices:\n";
        for (const T& vertex : vertices)
            lines += text(vertex) + "\n";
        lines += "arcs:\n";
        for (const auto& [from, to] : arcs)
            lines += text(from) + " <-> " + text(to) + "\n";
        return lines;
    }

private:
    void AddNew(const T& vertex) {
        if (std::find(vertices.begin(), vertices.end(), vertex) == vertices.end())
            vertices.push_back(vertex);
    }
};

}  // namespace Corvane::MathLib
