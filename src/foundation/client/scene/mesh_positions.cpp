#include "foundation/client/scene/mesh_positions.h"

#include "engine/render/renderer.h"

namespace foundation {

using render::MeshFilter;
using render::MeshRenderer;

void LocalSpaceToUV::Reset() const {
  for (MeshFilter* filter : GetObject().GetAllInChildren<MeshFilter>(core::Including::Inactive)) {
    if (!filter->SharedMesh() || filter->SharedMesh()->vertices.size() != 4) continue;
    auto quad = std::make_shared<render::Mesh>(*filter->SharedMesh());
    quad->uv2.assign(4, filter->GetTransform().Position());
    filter->SetSharedMesh(std::move(quad));
  }
}

std::vector<MeshRenderer*> MeshBakerPosToUV::Pieces() const {
  if (!bakeRoot) return {};
  auto pieces = bakeRoot->GetObject().GetAllInChildren<MeshRenderer>(core::Including::Inactive);
  std::erase_if(pieces, [&](const MeshRenderer* piece) {
    return &piece->GetObject() == &GetObject() || &piece->GetTransform() == bakeRoot.Get() ||
           piece->SharedMaterials().empty() || piece->SharedMaterials()[0] != bakeMaterial;
  });
  return pieces;
}

void MeshBakerPosToUV::Bake() {
  if (!bakeRoot || !bakeMaterial) return;
  auto joined = std::make_shared<render::Mesh>(bakeMaterial->name);
  const core::Matrix4x4 toRoot = bakeRoot->WorldToLocal();
  for (const MeshRenderer* renderer : Pieces()) {
    const auto* filter = renderer->GetObject().Get<MeshFilter>();
    if (!filter || !filter->SharedMesh()) continue;
    render::Mesh piece(*filter->SharedMesh());
    piece.uv2.assign(piece.vertices.size(), filter->GetTransform().Position());
    joined->Append(piece, toRoot * filter->GetTransform().LocalToWorld());
  }
  joined->RecalculateBounds();

  auto* filter = GetObject().Get<MeshFilter>();
  (filter ? *filter : GetObject().Add<MeshFilter>()).SetSharedMesh(std::move(joined));
  auto* found = GetObject().Get<MeshRenderer>();
  MeshRenderer& renderer = found ? *found : GetObject().Add<MeshRenderer>();
  renderer.SetSharedMaterial(bakeMaterial);
  renderer.castShadows = false;
  ShowPieces(false);
}

void MeshBakerPosToUV::Clear() {
  if (auto* filter = GetObject().Get<MeshFilter>()) GetObject().Remove(*filter);
  if (auto* renderer = GetObject().Get<MeshRenderer>()) GetObject().Remove(*renderer);
  ShowPieces(true);
}

void MeshBakerPosToUV::ShowPieces(bool show) {
  for (const MeshRenderer* piece : Pieces()) {
    piece->GetObject().SetActive(show);
    piece->GetObject().tag = show ? "Untagged" : "EditorOnly";
  }
  if (bakeMaterial) bakeMaterial->SetInt("_BakedCenterInUV1", show ? 0 : 1);
}

bool MeshBakerPosToUV::IsBaked() const {
  return GetObject().Get<MeshFilter>() && GetObject().Get<MeshRenderer>();
}

}  // namespace foundation
