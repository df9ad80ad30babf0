/*
 * Turns the draws of many renderers into one sorted sequence per pass and writes it into a draw
 * list. Start binds the list and must run first; each pass then goes through Begin, the Add and
 * AddQuads calls, and End. Add resolves the material's values and stores a finished draw with a
 * sort key, and End hands the draws over in key order. Slices made through Once serve all passes
 * of a list, because Start clears them and Begin doesn't.
 */
#include "engine/render/recorder.h"

#include "engine/render/effects.h"

namespace render {
namespace {

constexpr float OutlineWidth = 0.013f;
constexpr float LeastOutlinePixels = 1.7f / 2436;  // of the picture's height
// Outlines between the parts of a figure are thinner than those around it. The wide ones are pushed back by
// OuterLineBehind metres, so that the figure hides them where one part is in front of another.
constexpr float InnerWidth = 0.45f;
constexpr float OuterLineBehind = 0.35f;
constexpr float ThinnestLine = 0.4f;  // pixels; thinner inner lines aren't drawn

}  // namespace

// The matrix is stored by columns, so a row takes every fourth element. The bottom row is left
// out, so the matrix must be affine.
InstanceRecord::InstanceRecord(const core::Matrix4x4& w)
    : rows{core::Vector4{w.m[0], w.m[4], w.m[8], w.m[12]}, core::Vector4{w.m[1], w.m[5], w.m[9], w.m[13]},
           core::Vector4{w.m[2], w.m[6], w.m[10], w.m[14]}} {}

void Recorder::Start(DrawList& list) {
  _list = &list;
  _streamed.clear();
}

void Recorder::Begin(const ViewBlock& view, Pass pass) {
  _view = view;
  _pass = pass;
  _items.clear();
  _draws.clear();
  _view.line = _view.behind = {};
  _view.time.y = pass == Pass::Shadow;
  _surface = _list->Constants(_view);
  if (pass == Pass::Shadow) return;
  ViewBlock lines = _view;
  lines.line = {OutlineWidth, LeastOutlinePixels, 0, 1};
  // With w = 0 the translation drops out: this is the clip-space change that a step of 0.35 m
  // along the view direction makes.
  lines.behind = view.viewProjection *
                 (core::Vector4{view.forward.x, view.forward.y, view.forward.z, 0} * OuterLineBehind);
  _outerLine = _list->Constants(lines);
  lines.line = {OutlineWidth * InnerWidth, LeastOutlinePixels * InnerWidth, 0, 1};
  lines.behind = {};
  _innerLine = _list->Constants(lines);
}

void Recorder::Add(const Renderer& renderer, size_t index, const core::Vector3& center, Draw draw) {
  const auto& materials = renderer._materials;
  if (materials.empty()) return;
  // With fewer materials than parts, the last one serves the rest: index 3 of 2 materials takes
  // material 1. The property blocks below still go by the unclamped index.
  const Material* material = materials[std::min(index, materials.size() - 1)].get();
  if (!material) return;
  std::array<const Values*, 2> blocks{};
  size_t count = 0;
  if (index < renderer._blocks.size() && !renderer._blocks[index].IsEmpty())
    blocks[count++] = &renderer._blocks[index];
  if (!renderer._block.IsEmpty()) blocks[count++] = &renderer._block;
  Add(*material, std::span(blocks).first(count), renderer.receiveShadows, renderer.sortingOrder, center,
      draw);
}

void Recorder::Add(const Material& material, std::span<const Values* const> blocks, bool shadowed,
                   int sortingOrder, const core::Vector3& center, Draw draw) {
  const Look& look = material.GetLook();
  static const Values receives = [] {
    Values values;
    values.SetFloat("_Shadowed", 1);
    return values;
  }();
  std::array<const Values*, 5> from{};  // two property blocks, the material, the globals, `receives`
  size_t count = 0;
  for (const Values* block : blocks) from[count++] = block;
  from[count++] = &material;
  from[count++] = &Globals();
  if (shadowed) from[count++] = &receives;
  const auto values = std::span(from).first(count);
  // The first source that has the name wins, so blocks beat the material and the material beats
  // the globals.
  const auto number = [&](core::NameId name, float standard) {
    for (const Values* v : values)
      if (const auto numbers = v->Numbers(name); !numbers.empty()) return numbers[0];
    return standard;
  };

  const bool toon = &look == &Toon();
  if (_pass == Pass::Shadow && &look == &Glow()) return;  // glowing things cast no shadow
  look.Fill(values, _block);
  const bool transparent = material.renderQueue > Queue::LastSolid;
  draw.shader = &look.GetShader();
  draw.constants[0] = _surface;
  if (!_block.empty())
    draw.constants[1] = _list->Stream(std::span<const core::Vector4>(_block), DrawList::ConstantAlignment);
  const auto textures = look.Textures(values);
  // Empty slots keep what the caller put there, such as the texture given to AddQuads.
  for (size_t i = 0; i < textures.size(); ++i)
    if (textures[i]) draw.textures[i] = textures[i];
  draw.blend = transparent ? Blend::Over : Blend::None;
  const bool always = number("_ZTest", 4) == 8, write = number("_ZWrite", !transparent) != 0;
  draw.depth = always ? (write ? Depth::Write : Depth::Off) : write ? Depth::TestAndWrite : Depth::Test;

  // Sorted by queue, then by sorting order, then from far to near if transparent, else as recorded.
  const core::Vector3 forward{_view.forward.x, _view.forward.y, _view.forward.z};
  const float distance = std::max(0.f, Dot(center - Eye(), forward));
  // The key holds the queue in its top 16 bits, the sorting order, shifted to be non-negative, in
  // the next 16, and the tie-breaker in the low 32. The bits of non-negative floats grow with
  // their value, hence the clamp of the distance; inverted, they put far things first: 8 m gives
  // 0xBEFFFFFF, which sorts before 0xBFFFFFFF for 2 m.
  uint64_t order = uint64_t(core::Clamp(material.renderQueue, 0, 0xFFFF)) << 48 |
                   uint64_t(core::Clamp(sortingOrder + 0x8000, 0, 0xFFFF)) << 32;
  order |= transparent ? ~std::bit_cast<uint32_t>(distance) : uint32_t(_draws.size());
  // The key is computed once, so a figure's outlines share it with the surface and follow it by
  // draw index, which End compares next. `draw` is captured by reference, so a call stores the
  // state set up to then.
  const auto add = [&] {
    _items.push_back({order, uint32_t(_draws.size())});
    _draws.push_back(draw);
  };
  if (_pass == Pass::Shadow) {
    draw.blend = Blend::None;
    draw.depth = Depth::Off;
    draw.cull = Cull::None;
    add();
    return;
  }
  if (toon && !transparent) draw.cull = Cull::Back;
  add();
  if (!toon || transparent || number("_OutlineWidth", 1) <= 0) return;
  draw.cull = Cull::Front;
  const float pixels = _view.time.z, metre = pixels / (_view.eye.w * std::max(distance, 0.1f));
  // At a height of 2436 pixels the least width alone gives 1.7 * 0.45 = 0.765, above 0.4, so inner
  // lines are drawn at any distance. At 1000 pixels it gives 0.31, and a metre must cover about 69
  // pixels before they appear.
  if (std::max(OutlineWidth * metre, LeastOutlinePixels * pixels) * InnerWidth > ThinnestLine) {
    draw.constants[0] = _innerLine;
    add();
  }
  draw.constants[0] = _outerLine;
  add();
}

void Recorder::Add(const ProceduralDraw& draw) {
  const Values* block = &draw.block;
  Add(*draw.material, {&block, 1}, draw.receiveShadows, 0, draw.bounds.center,
      {.count = draw.vertexCount, .instanceCount = draw.instanceCount});
}

Draw Recorder::TakeQuads() {
  // The division drops corners that don't complete a quad. The strip 0 1 2 3 becomes the triangles
  // 0-1-2 and 2-1-3.
  const size_t quads = _corners.size() / 4;
  const auto [slice, vertices] = _list->Reserve<GlowVertex>(quads * 6);
  constexpr std::array<size_t, 6> Triangles{0, 1, 2, 2, 1, 3};
  for (size_t i = 0; i < quads; ++i)
    for (size_t k = 0; k < 6; ++k) vertices[i * 6 + k] = _corners[i * 4 + Triangles[k]];
  _corners.clear();
  return {.count = uint32_t(quads * 6), .vertices = slice};
}

void Recorder::AddQuads(const Renderer& renderer, const core::Vector3& center,
                        const std::shared_ptr<Material>& standard, const Texture* texture) {
  Draw draw = TakeQuads();
  if (draw.count == 0) return;
  draw.textures[0] = texture;
  if (renderer._materials.empty())
    Add(*standard, {}, false, renderer.sortingOrder, center, draw);
  else
    Add(renderer, 0, center, draw);
}

void Recorder::AddQuads(const Material& material) {
  const Draw draw = TakeQuads();
  if (draw.count) Add(material, {}, false, 0, Eye(), draw);
}

void Recorder::End() {
  std::ranges::sort(_items, {}, [](const Item& item) { return std::pair(item.order, item.draw); });
  for (const Item& item : _items) _list->Add(_draws[item.draw]);
}

}  // namespace render
