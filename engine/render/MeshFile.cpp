/*
 * Turns a mesh into bytes and back: a mark, six vertex lists, the number of parts, then the
 * indices of each part. A list is a 32-bit count and its items as they lie in memory, so ReadMesh
 * must take them in the order and with the types that WriteMesh put. The mesh's name is not
 * stored.
 */
#include "engine/render/MeshFile.h"

#include <cstring>

namespace engine {

namespace {
constexpr uint32_t mark = 0x3148534D;  // "MSH1"

template <class T>
void Put(std::string& to, const std::vector<T>& items) {
    uint32_t count = uint32_t(items.size());
    to.append(reinterpret_cast<const char*>(&count), sizeof count);
    to.append(reinterpret_cast<const char*>(items.data()), items.size() * sizeof(T));
}

struct Reader {
    const std::string& bytes;
    size_t at = 0;

    // Checks a count before anything is allocated for it, dividing so that a huge count cannot
    // overflow. With 10 bytes left and items of 4, a count of 2 passes and 3 throws. Size 0 skips
    // this, as for the mark.
    uint32_t Count(size_t size) {
        uint32_t count = 0;
        if (bytes.size() - at < sizeof count) throw Error("a mesh ends too early");
        std::memcpy(&count, bytes.data() + at, sizeof count);
        at += sizeof count;
        if (size > 0 && count > (bytes.size() - at) / size) throw Error("a mesh ends too early");
        return count;
    }
    template <class T>
    void Take(std::vector<T>& items) {
        items.resize(Count(sizeof(T)));
        // An empty vector may have a null pointer, which memcpy must not get.
        if (items.empty()) return;
        std::memcpy(static_cast<void*>(items.data()), bytes.data() + at, items.size() * sizeof(T));
        at += items.size() * sizeof(T);
    }
};
}  // namespace

std::string WriteMesh(const Mesh& mesh) {
    std::string bytes(reinterpret_cast<const char*>(&mark), sizeof mark);
    Put(bytes, mesh.positions), Put(bytes, mesh.normals), Put(bytes, mesh.tangents);
    Put(bytes, mesh.uvs), Put(bytes, mesh.uvs2), Put(bytes, mesh.colors);
    uint32_t parts = uint32_t(mesh.triangles.size());
    bytes.append(reinterpret_cast<const char*>(&parts), sizeof parts);
    for (auto& indices : mesh.triangles) Put(bytes, indices);
    return bytes;
}

std::shared_ptr<Mesh> ReadMesh(const std::string& bytes) {
    Reader reader{bytes};
    if (reader.Count(0) != mark) throw Error("no mesh");
    auto mesh = std::make_shared<Mesh>();
    reader.Take(mesh->positions), reader.Take(mesh->normals), reader.Take(mesh->tangents);
    reader.Take(mesh->uvs), reader.Take(mesh->uvs2), reader.Take(mesh->colors);
    // A part takes at least the 4 bytes of its own count, which limits how many can follow.
    mesh->triangles.resize(reader.Count(4));
    for (auto& indices : mesh->triangles) {
        reader.Take(indices);
        for (uint32_t i : indices)
            if (i >= mesh->positions.size()) throw Error("a mesh names a vertex that it does not have");
    }
    mesh->Changed();
    return mesh;
}

}  // namespace engine
