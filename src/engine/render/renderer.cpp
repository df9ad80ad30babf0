/*
 * Keeps a register of enabled renderers and lets each kind put its mesh into a Recorder. Draw
 * streams the instance records, and for skinned meshes the moved vertices, then passes a partly
 * filled draw to DrawMesh, which adds it for each non-empty part with the matching material. The
 * Recorder reads materials and property blocks straight from the renderer, and the centre of the
 * world bounds is what it sorts by.
 */
#include "engine/render/renderer.h"

#include "engine/core/error.h"
#include "engine/core/scene_object.h"
#include "engine/render/recorder.h"

namespace render {

using core::Bounds;
using core::Matrix4x4;
using core::Vector3;

namespace {

std::vector<Renderer*>& RunningRenderers() {
  static std::vector<Renderer*> running;
  return running;
}

}  // namespace

// Absolute matrix entries give an upright box that encloses the turned one. Extents (1, 2, 3)
// turned by 90 degrees about Y become (3, 2, 1).
Bounds Transformed(const Bounds& bounds, const Matrix4x4& m) {
  const Vector3 e = bounds.extents;
  return {m.MultiplyPoint3x4(bounds.center),
          {std::abs(m(0, 0)) * e.x + std::abs(m(0, 1)) * e.y + std::abs(m(0, 2)) * e.z,
           std::abs(m(1, 0)) * e.x + std::abs(m(1, 1)) * e.y + std::abs(m(1, 2)) * e.z,
           std::abs(m(2, 0)) * e.x + std::abs(m(2, 1)) * e.y + std::abs(m(2, 2)) * e.z}};
}

std::span<Renderer* const> Renderer::All() { return RunningRenderers(); }

// `_slot` isn't copied: the copy starts unregistered and gets its own place in OnEnable.
Renderer::Renderer(const Renderer& other)
    : core::Behaviour(other),
      castShadows(other.castShadows),
      receiveShadows(other.receiveShadows),
      sortingOrder(other.sortingOrder),
      _materials(other._materials),
      _own(other._materials.size(), false),  // the copy shares the materials until it asks for its own
      _block(other._block),
      _blocks(other._blocks) {}

Renderer::~Renderer() { Renderer::OnDisable(); }

void Renderer::OnEnable() {
  if (_slot != SIZE_MAX) return;
  _slot = RunningRenderers().size();
  RunningRenderers().push_back(this);
}

void Renderer::OnDisable() {
  if (_slot == SIZE_MAX) return;
  // The last renderer fills the gap, which changes the order: A, B, C without A becomes C, B. If
  // this is the last one, the line writes its own `_slot`, so the reset must come at the end. A
  // loop over All() must not enable or disable renderers, since its span points into this vector.
  RunningRenderers().back()->_slot = _slot;
  RunningRenderers()[_slot] = RunningRenderers().back();
  RunningRenderers().pop_back();
  _slot = SIZE_MAX;
}

void Renderer::SetSharedMaterials(Materials materials) {
  _materials = std::move(materials);
  _own.assign(_materials.size(), false);
}

Material& Renderer::OwnMaterial(size_t index) {
  // An index out of range throws std::out_of_range. Later calls return the same copy until
  // SetSharedMaterials resets `_own`.
  auto& material = _materials.at(index);
  if (!material) throw core::InvalidOperation("the renderer has no material there to copy");
  if (!_own[index]) {
    material = std::make_shared<Material>(*material);
    _own[index] = true;
  }
  return *material;
}

void Renderer::SetPropertyBlock(const Values& block, size_t index) {
  if (_blocks.size() <= index) _blocks.resize(index + 1);
  _blocks[index] = block;
}

const Values& Renderer::PropertyBlock(size_t index) const {
  static const Values none;
  return index < _blocks.size() ? _blocks[index] : none;
}

Mesh& MeshFilter::OwnMesh() {
  // Without a mesh this starts an empty one, so the caller has something to build into.
  if (!_own) _mesh = _mesh ? std::make_shared<Mesh>(*_mesh) : std::make_shared<Mesh>();
  _own = true;
  return *_mesh;
}

namespace {

void DrawMesh(const Renderer& renderer, const Mesh& mesh, Recorder& recorder, Draw draw) {
  draw.geometry = &mesh.Packed();
  const Vector3 center = renderer.WorldBounds().center;
  for (size_t i = 0; i < mesh.parts.size(); ++i) {
    std::tie(draw.first, draw.count) = mesh.IndexRange(i);
    if (draw.count) recorder.Add(renderer, i, center, draw);
  }
  // `draw` still holds the last part's range. With 2 parts and 3 materials, part 1 is drawn with
  // material 1 and again with material 2; an empty last part isn't repeated.
  for (size_t i = mesh.parts.size(); i < renderer.SharedMaterials().size() && draw.count; ++i)
    recorder.Add(renderer, i, center, draw);
}

}  // namespace

const Mesh* MeshRenderer::GetMesh() const {
  const auto* filter = GetObject().Get<MeshFilter>();
  return filter ? filter->SharedMesh().get() : nullptr;
}

Bounds MeshRenderer::WorldBounds() const {
  const Mesh* mesh = GetMesh();
  return Transformed(mesh ? mesh->bounds : Bounds(), GetTransform().LocalToWorld());
}

void MeshRenderer::Draw(Recorder& recorder) const {
  const Mesh* mesh = GetMesh();
  if (!mesh) return;
  const InstanceRecord instance(GetTransform().LocalToWorld());
  DrawMesh(*this, *mesh, recorder, {.instances = recorder.List().Stream(std::span(&instance, 1))});
}

void SkinnedMeshRenderer::OnCloned(const core::Copies& copies) {
  for (auto& bone : bones) copies.Follow(bone);
  copies.Follow(rootBone);
}

Bounds SkinnedMeshRenderer::WorldBounds() const {
  const core::Transform& root = rootBone ? *rootBone : GetTransform();
  return Transformed(localBounds  ? *localBounds
                     : sharedMesh ? sharedMesh->bounds
                                  : Bounds(),
                     root.LocalToWorld());
}

// The bind pose is applied first, then the bone's transform to the world. A missing bone is
// replaced by this object, and a missing bind pose is left out. `sharedMesh` must not be null,
// which Draw and BakePose check before they call.
Matrix4x4 SkinnedMeshRenderer::BoneMatrix(size_t i) const {
  const core::Transform* bone = i < bones.size() ? bones[i].Get() : nullptr;
  if (!bone) return GetTransform().LocalToWorld();
  return i < sharedMesh->bindPoses.size() ? bone->LocalToWorld() * sharedMesh->bindPoses[i]
                                          : bone->LocalToWorld();
}

// Vertices are moved here, not in the shader: a character is drawn four times a frame, and with software
// rendering that would cost more than everything else about it.
void SkinnedMeshRenderer::Draw(Recorder& recorder) const {
  if (!sharedMesh || sharedMesh->vertices.empty()) return;
  // Later passes of the same list get the slice of the first, so skinning runs once. The matrices
  // are static to keep their storage and are shared by all skinned renderers, so this must not run
  // on two threads at once.
  const auto vertices = recorder.Once(*this, [&](DrawList& list) {
    static std::vector<Matrix4x4> matrices;
    matrices.clear();
    for (size_t i = 0; i < std::max<size_t>(1, sharedMesh->bindPoses.size()); ++i)
      matrices.push_back(BoneMatrix(i));
    const auto [slice, bytes] = list.Reserve<std::byte>(sharedMesh->PackedSize());
    sharedMesh->Skin(matrices, bytes);
    return slice;
  });
  // The skinned vertices are already in world space, so the instance must add no transform.
  const InstanceRecord world{Matrix4x4::Identity};
  DrawMesh(*this, *sharedMesh, recorder,
           {.vertices = vertices, .instances = recorder.List().Stream(std::span(&world, 1))});
}

void SkinnedMeshRenderer::BakePose(Mesh& into) const {
  if (!sharedMesh) return into.Clear();
  into = *sharedMesh;
  const Matrix4x4 toLocal = GetTransform().WorldToLocal();
  std::vector<Matrix4x4> matrices(sharedMesh->bindPoses.size());
  for (size_t i = 0; i < matrices.size(); ++i) matrices[i] = toLocal * BoneMatrix(i);
  for (size_t i = 0; i < into.bones.size(); ++i) {
    Vector3 place, normal;
    const BoneWeights& skin = into.bones[i];
    // The weights must sum to 1, as the result isn't divided by their sum. Unused slots are
    // skipped before their bone index is looked up; a used index beyond the bind poses makes `at`
    // throw.
    for (size_t k = 0; k < 4; ++k) {
      if (skin.weights[k] <= 0) continue;
      const Matrix4x4& matrix = matrices.at(skin.bones[k]);
      place += matrix.MultiplyPoint3x4(into.vertices[i]) * skin.weights[k];
      if (!into.normals.empty()) normal += matrix.MultiplyVector(into.normals[i]) * skin.weights[k];
    }
    into.vertices[i] = place;
    if (!into.normals.empty()) into.normals[i] = normal.Normalized();
  }
  // The pose is now in the vertices; with the bones kept, it could be applied a second time.
  into.bones.clear();
  into.bindPoses.clear();
  into.RecalculateBounds();
}

void InstancedRenderer::RecalculateBounds() {
  _bounds = {};
  if (!sharedMesh) return;
  for (size_t i = 0; i < instances.size(); ++i) {
    const Bounds one = Transformed(sharedMesh->bounds, instances[i].place);
    if (i == 0)
      _bounds = one;
    else
      _bounds.Encapsulate(one);
  }
}

Bounds InstancedRenderer::WorldBounds() const { return Transformed(_bounds, GetTransform().LocalToWorld()); }

// The records are built from `instances` at each call, but the centre for sorting comes from
// `_bounds`, which stays as it was until RecalculateBounds is called.
void InstancedRenderer::Draw(Recorder& recorder) const {
  if (!sharedMesh || instances.empty()) return;
  const auto [slice, records] = recorder.List().Reserve<InstanceRecord>(instances.size());
  const Matrix4x4& world = GetTransform().LocalToWorld();
  const bool atOrigin = world == Matrix4x4::Identity;
  for (size_t i = 0; i < instances.size(); ++i) {
    records[i] = InstanceRecord(atOrigin ? instances[i].place : world * instances[i].place);
    records[i].tint = instances[i].tint.Bytes();
  }
  DrawMesh(*this, *sharedMesh, recorder, {.instances = slice, .instanceCount = uint32_t(instances.size())});
}

}  // namespace render
