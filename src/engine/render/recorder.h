#pragma once

#include "engine/render/looks.h"
#include "engine/render/renderer.h"

namespace render {

struct ProceduralDraw;

// One copy of a mesh, as the Toon look reads it.
struct InstanceRecord {
  std::array<core::Vector4, 3> rows;
  std::array<uint8_t, 4> tint{255, 255, 255, 255};

  explicit InstanceRecord(const core::Matrix4x4& world);
  InstanceRecord() = default;
};

// One corner of what the Glow look draws.
struct GlowVertex {
  core::Vector3 position;
  core::Vector2 uv;
  std::array<uint8_t, 4> color;
};

// Takes what renderers draw for one camera, puts it in order and writes it into a list.
class Recorder {
 public:
  enum class Pass : uint8_t { Color, Shadow };

  // A list takes several passes: shadows, then the picture.
  void Start(DrawList& list);
  void Begin(const ViewBlock& view, Pass pass);
  void End();

  const ViewBlock& View() const { return _view; }
  DrawList& List() { return *_list; }
  core::Vector3 Eye() const { return {_view.eye.x, _view.eye.y, _view.eye.z}; }

  // Data that a renderer streams in its first pass and uses again in the others.
  template <class F>
  Slice Once(const Renderer& owner, F&& stream) {
    for (const auto& [who, slice] : _streamed)
      if (who == &owner) return slice;
    const Slice slice = stream(*_list);
    _streamed.emplace_back(&owner, slice);
    return slice;
  }

  // Fills in the material's part of a draw: shader, values, textures, blending, depth, and the outline.
  void Add(const Renderer& renderer, size_t materialIndex, const core::Vector3& center, Draw draw);
  void Add(const Material& material, std::span<const Values* const> blocks, bool shadowed, int sortingOrder,
           const core::Vector3& center, Draw draw);

  void Add(const ProceduralDraw& draw);

  // Quads of the Glow look: add four corners for each, in the order of a triangle strip, then call AddQuads.
  // `standard` is for renderers without a material, `texture` for materials without one.
  std::vector<GlowVertex>& Corners() { return _corners; }
  void AddQuads(const Renderer& renderer, const core::Vector3& center,
                const std::shared_ptr<Material>& standard, const Texture* texture = nullptr);
  void AddQuads(const Material& material);

 private:
  struct Item {
    uint64_t order;
    uint32_t draw;
  };
  DrawList* _list = nullptr;
  ViewBlock _view;
  Pass _pass = Pass::Color;
  Slice _surface, _innerLine, _outerLine;
  std::vector<std::pair<const Renderer*, Slice>> _streamed;
  std::vector<Item> _items;
  std::vector<Draw> _draws;
  std::vector<core::Vector4> _block;
  std::vector<GlowVertex> _corners;
  Draw TakeQuads();
};

}  // namespace render
