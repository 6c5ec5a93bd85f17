#pragma once

#include <string>
#include <string_view>

#include "engine/render/Mesh.h"

/// Meshes in files of our own format, extension ".mesh". Little-endian:
///
///     "KMSH"                 4 bytes
///     version                uint32, 1
///     vertices               uint32
///     streams                uint32, one bit each: 1 normals, 2 tangents, 4 colours, 8 uv, 16 uv2
///     submeshes              uint32
///     indices                uint32 for each submesh
///     positions              3 floats for each vertex
///     normals, tangents, colours, uv, uv2   as the bits say: 3, 4, 4, 2, 2 floats for each vertex
///     triangles              uint32 for each index, submesh after submesh
///
/// Tools write such files. Any thread may read them.
namespace Engine::MeshFile {

/// Streams shorter than the vertices are filled up with their defaults, longer ones are cut.
std::string Write(const Mesh& mesh);

/// Throws a FormatError with the reason.
Ref<Mesh> Read(std::string_view bytes);

}  // namespace Engine::MeshFile
