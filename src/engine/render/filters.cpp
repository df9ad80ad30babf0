/*
 * Draws passes that read one texture and write into a target. AddFilter records a pass as a strip
 * of four vertices; Blit puts one into a list of its own and submits it at once, and BlurInto
 * chains four Blits through a borrowed target. Returned targets wait in a shared list of spares
 * for later calls that want the same size.
 */
#include "engine/render/filters.h"

namespace render {
namespace {

std::vector<std::shared_ptr<RenderTarget>>& Spare() {
  static std::vector<std::shared_ptr<RenderTarget>> spare;
  return spare;
}

}  // namespace

Draw& AddFilter(DrawList& list, const Look& look, const Texture& from,
                std::span<const Values* const> values) {
  static std::vector<core::Vector4> block;
  look.Fill(values, block);
  Draw draw{.shader = &look.GetShader(), .count = 4, .strip = true};
  if (!block.empty())
    draw.constants[1] = list.Stream(std::span<const core::Vector4>(block), DrawList::ConstantAlignment);
  draw.textures = look.Textures(values);
  // Set after the look's own textures, so that `from` takes slot 0 whatever the values hold there.
  draw.textures[0] = &from;
  return list.Add(draw);
}

void Blit(const std::shared_ptr<Texture>& from, RenderTarget& into, const Material& material) {
  Device* device = Device::Current();
  if (!device || !from) return;
  DrawList list;
  list.Into(into, {.color = {{0, 0, 0, 0}}});
  const std::array<const Values*, 2> values{&material, &Globals()};
  AddFilter(list, material.GetLook(), *from, values);
  device->Submit(list);
}

void Copy(const std::shared_ptr<Texture>& from, RenderTarget& into) { Blit(from, into, Material(Blur())); }

std::shared_ptr<RenderTarget> BorrowTarget(int width, int height) {
  auto& spare = Spare();
  const auto fits = [&](const auto& target) {
    return target->Width() == width && target->Height() == height;
  };
  // Finds the spare that was returned longest ago among those of exactly this size.
  const auto found = std::ranges::find_if(spare, fits);
  if (found == spare.end()) return std::make_shared<RenderTarget>(width, height, Format::Rgba8, false);
  auto target = std::move(*found);
  spare.erase(found);
  return target;
}

void ReturnTarget(std::shared_ptr<RenderTarget> target) {
  // More than one frame borrows, because returned targets must exist until that frame is drawn.
  constexpr size_t MostSpare = 32;
  if (!target) return;
  auto& spare = Spare();
  if (spare.size() >= MostSpare) spare.erase(spare.begin());
  spare.push_back(std::move(target));
}

void BlurInto(const std::shared_ptr<Texture>& from, const std::shared_ptr<RenderTarget>& into, float reach) {
  const float x = reach / float(into->Width()), y = reach / float(into->Height());
  Material blur(Blur());
  auto between = BorrowTarget(into->Width(), into->Height());
  // Each round blurs sideways into `between`, then vertically into `into`. The second round reads
  // the first one's result at twice the offsets: with reach 1 and a width of 200 pixels, they are
  // 0.005 and then 0.01.
  for (const float wide : {1.f, 2.f}) {
    blur.SetVector("_Offsets", {x * wide, 0, 0, 0});
    Blit(wide == 1 ? from : std::shared_ptr<Texture>(into), *between, blur);
    blur.SetVector("_Offsets", {0, y * wide, 0, 0});
    Blit(between, *into, blur);
  }
  ReturnTarget(std::move(between));
}

}  // namespace render
