/*
 * Turns a mesh into bytes and back, in one fixed order that both directions follow: header, index
 * counts, streams, triangles. Write brings the streams to the vertex count, so Read can work out
 * their sizes from the numbers at the front. Reader hands out the input from its start and checks
 * what is left at each step. Read adds checks of its own and returns the mesh only after the last
 * one has passed.
 */
#include "engine/render/MeshFile.h"

#include <fmt/format.h>

#include <cstring>

#include "engine/core/Errors.h"

namespace Engine::MeshFile {

namespace {

constexpr std::string_view Magic = "KMSH";
constexpr uint32_t Version = 1;

enum Streams : uint32_t {
    Normals = 1,
    Tangents = 2,
    Colors = 4,
    Uv = 8,
    Uv2 = 16,
    AllStreams = 31
};

class Writer {
public:
    void Number(uint32_t value) { Raw(&value, sizeof value); }
    void Raw(const void* data, size_t size) { bytes.append(static_cast<const char*>(data), size); }
    // Takes a copy, because the resizing must not touch the mesh. With 4 vertices, 3 normals gain
    // a (0, 0, 1) and 5 lose the last. An empty stream writes nothing, which fits its clear bit in
    // the header.
    template <class T>
    void Stream(std::vector<T> values, size_t count, const T& missing) {
        if (values.empty())
            return;
        values.resize(count, missing);
        Raw(values.data(), count * sizeof(T));
    }

    std::string bytes;
};

class Reader {
public:
    explicit Reader(std::string_view bytes) : bytes_(bytes) {}

    // Goes through Stream, so a header that is cut short throws as well.
    uint32_t Number() { return Stream<uint32_t>(1)[0]; }

    /// Checks the count against what is left before it takes memory.
    template <class T>
    std::vector<T> Stream(uint64_t count) {
        // The counts come from 32-bit numbers, so this 64-bit product can't wrap: it is at most
        // 4294967295 * 16.
        const uint64_t size = count * sizeof(T);
        if (size > bytes_.size())
            throw FormatError(
                fmt::format("mesh: expected {} more bytes, got {}", size, bytes_.size()));
        std::vector<T> values(count);
        // Without elements data() may be null, which memcpy doesn't allow even for no bytes.
        if (size)
            std::memcpy(static_cast<void*>(values.data()), bytes_.data(), size);
        bytes_.remove_prefix(size);
        return values;
    }

    size_t Left() const { return bytes_.size(); }

private:
    std::string_view bytes_;
};

}  // namespace

std::string Write(const Mesh& mesh) {
    // Colours that were set as bytes come as floats here, the only kind the file holds.
    const std::vector<Color> colors = mesh.Colors();
    Writer writer;
    writer.bytes = Magic;
    writer.Number(Version);
    writer.Number(mesh.VertexCount());
    // Each test gives 0 or 1 times its bit: normals and uv alone make 1 + 8 = 9.
    writer.Number(!mesh.Normals().empty() * Normals + !mesh.Tangents().empty() * Tangents +
                  !colors.empty() * Colors + !mesh.Uv().empty() * Uv + !mesh.Uv2().empty() * Uv2);
    writer.Number(mesh.SubMeshCount());
    for (int i = 0; i < mesh.SubMeshCount(); ++i)
        writer.Number(static_cast<uint32_t>(mesh.Triangles(i).size()));
    const size_t count = mesh.VertexCount();
    writer.Stream(mesh.Vertices(), count, {});
    writer.Stream(mesh.Normals(), count, {0, 0, 1});
    writer.Stream(mesh.Tangents(), count, {1, 0, 0, 1});
    writer.Stream(colors, count, Color::White);
    writer.Stream(mesh.Uv(), count, {});
    writer.Stream(mesh.Uv2(), count, {});
    for (int i = 0; i < mesh.SubMeshCount(); ++i)
        writer.Raw(mesh.Triangles(i).data(), mesh.Triangles(i).size() * sizeof(int));
    return std::move(writer.bytes);
}

Ref<Mesh> Read(std::string_view bytes) {
    if (!bytes.starts_with(Magic))
        throw FormatError("mesh: the file doesn't begin with KMSH");
    Reader reader(bytes.substr(Magic.size()));
    const uint32_t version = reader.Number();
    if (version != Version)
        throw FormatError(fmt::format("mesh: expected version {}, got {}", Version, version));
    const uint32_t vertices = reader.Number();
    const uint32_t streams = reader.Number();
    // An unknown bit would stand for data of unknown size, and whatever follows it would be read
    // from the wrong place.
    if (streams & ~AllStreams)
        throw FormatError(fmt::format("mesh: unknown streams {:#x}", streams));
    const auto counts = reader.Stream<uint32_t>(reader.Number());

    Ref<Mesh> mesh = Make<Mesh>();
    mesh->SetVertices(reader.Stream<Vector3>(vertices));
    if (streams & Normals)
        mesh->SetNormals(reader.Stream<Vector3>(vertices));
    if (streams & Tangents)
        mesh->SetTangents(reader.Stream<Vector4>(vertices));
    if (streams & Colors)
        mesh->SetColors(reader.Stream<Color>(vertices));
    if (streams & Uv)
        mesh->SetUv(reader.Stream<Vector2>(vertices));
    if (streams & Uv2)
        mesh->SetUv2(reader.Stream<Vector2>(vertices));
    for (size_t i = 0; i < counts.size(); ++i) {
        std::vector<int> indices = reader.Stream<int>(counts[i]);
        for (const int index : indices) {
            // Numbers from 2^31 up arrive as negative ints. With 4 vertices, 3 passes and 4
            // throws.
            if (index < 0 || static_cast<uint32_t>(index) >= vertices)
                throw FormatError(fmt::format(
                    "mesh: submesh {} has the index {} beyond {} vertices", i, index, vertices));
        }
        if (indices.size() % 3 != 0)
            throw FormatError(fmt::format("mesh: submesh {} has {} indices, no multiple of 3", i,
                                          indices.size()));
        // A submesh without indices is set too, so the later ones keep their numbers.
        mesh->SetTriangles(std::move(indices), static_cast<int>(i));
    }
    if (reader.Left())
        throw FormatError(fmt::format("mesh: {} bytes too many", reader.Left()));
    return mesh;
}

}  // namespace Engine::MeshFile
