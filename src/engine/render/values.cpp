#include "engine/render/values.h"

namespace render {

using core::NameId;

Values& Globals() {
  static Values values;
  return values;
}

const Values::Entry* Values::Find(NameId name) const {
  for (const Entry& entry : _entries)
    if (entry.name == name) return &entry;
  return nullptr;
}

Values::Entry& Values::At(NameId name) {
  if (const Entry* found = Find(name)) return const_cast<Entry&>(*found);
  return _entries.emplace_back(Entry{.name = name});
}

void Values::Clear() { _entries.clear(); }
void Values::Remove(NameId name) {
  std::erase_if(_entries, [&](const Entry& entry) { return entry.name == name; });
}

void Values::Set(NameId name, std::span<const float> numbers) {
  Entry& entry = At(name);
  entry.count = uint32_t(numbers.size());
  if (numbers.size() <= entry.few.size()) {
    entry.many.clear();
    std::ranges::copy(numbers, entry.few.begin());
  } else {
    entry.many.assign(numbers.begin(), numbers.end());
  }
}

void Values::SetVectors(NameId name, std::span<const core::Vector4> values) {
  Set(name, {reinterpret_cast<const float*>(values.data()), values.size() * 4});
}
void Values::SetTexture(NameId name, std::shared_ptr<Texture> texture) {
  At(name).texture = std::move(texture);
}
void Values::SetTextureOffset(NameId name, core::Vector2 offset) {
  const core::Vector2 scale = GetTextureScale(name);
  At(name).scaleAndOffset = {scale.x, scale.y, offset.x, offset.y};
}
void Values::SetTextureScale(NameId name, core::Vector2 scale) {
  const core::Vector2 offset = GetTextureOffset(name);
  At(name).scaleAndOffset = {scale.x, scale.y, offset.x, offset.y};
}

std::span<const float> Values::Numbers(NameId name) const {
  const Entry* entry = Find(name);
  return entry ? entry->Numbers() : std::span<const float>();
}
float Values::Get(NameId name, size_t index) const {
  const auto numbers = Numbers(name);
  return index < numbers.size() ? numbers[index] : 0;
}
core::Color Values::GetColor(NameId name) const {
  if (Numbers(name).empty()) return core::Color::White;
  return {Get(name, 0), Get(name, 1), Get(name, 2), Get(name, 3)};
}
core::Vector4 Values::GetVector(NameId name) const {
  return {Get(name, 0), Get(name, 1), Get(name, 2), Get(name, 3)};
}
std::vector<float> Values::GetFloats(NameId name) const {
  const auto numbers = Numbers(name);
  return {numbers.begin(), numbers.end()};
}
std::vector<core::Vector4> Values::GetVectors(NameId name) const {
  const auto numbers = Numbers(name);
  std::vector<core::Vector4> vectors(numbers.size() / 4);
  for (size_t i = 0; i < vectors.size(); ++i)
    vectors[i] = {numbers[i * 4], numbers[i * 4 + 1], numbers[i * 4 + 2], numbers[i * 4 + 3]};
  return vectors;
}
const Texture* Values::TextureAt(NameId name) const {
  const Entry* entry = Find(name);
  return entry ? entry->texture.get() : nullptr;
}
std::optional<core::Vector4> Values::ScaleAndOffset(NameId name) const {
  const Entry* entry = Find(name);
  return entry ? entry->scaleAndOffset : std::nullopt;
}
core::Vector2 Values::GetTextureOffset(NameId name) const {
  const auto both = ScaleAndOffset(name);
  return both ? core::Vector2{both->z, both->w} : core::Vector2::Zero;
}
core::Vector2 Values::GetTextureScale(NameId name) const {
  const auto both = ScaleAndOffset(name);
  return both ? core::Vector2{both->x, both->y} : core::Vector2::One;
}

}  // namespace render
