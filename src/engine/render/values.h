#pragma once

#include "engine/core/color.h"
#include "engine/core/matrix.h"
#include "engine/core/name_id.h"
#include "engine/render/texture.h"

namespace render {

// Values by name, as materials, property blocks and the global list hold them. Any name is kept, also one
// that no shader reads. Reading a name that isn't there gives zero, white or null, as shaders get it.
class Values {
 public:
  bool Has(core::NameId name) const { return Find(name) != nullptr; }
  bool IsEmpty() const { return _entries.empty(); }
  void Clear();
  void Remove(core::NameId name);

  void SetInt(core::NameId name, int32_t value) { SetFloat(name, float(value)); }
  void SetFloat(core::NameId name, float value) { Set(name, std::span(&value, 1)); }
  void SetColor(core::NameId name, core::Color c) { Set(name, std::array{c.r, c.g, c.b, c.a}); }
  void SetVector(core::NameId name, core::Vector4 v) { Set(name, std::array{v.x, v.y, v.z, v.w}); }
  void SetMatrix(core::NameId name, const core::Matrix4x4& matrix) { Set(name, matrix.m); }
  void SetFloats(core::NameId name, std::span<const float> values) { Set(name, values); }
  void SetVectors(core::NameId name, std::span<const core::Vector4> values);
  void SetTexture(core::NameId name, std::shared_ptr<Texture> texture);
  void SetTextureOffset(core::NameId name, core::Vector2 offset);
  void SetTextureScale(core::NameId name, core::Vector2 scale);

  // Shaders have no keywords: a keyword is a value of that name, 1 or 0.
  void SetKeyword(core::NameId keyword, bool on) { SetInt(keyword, on); }
  bool IsKeywordOn(core::NameId keyword) const { return GetInt(keyword) != 0; }

  int32_t GetInt(core::NameId name) const { return core::TruncToInt32(GetFloat(name)); }
  float GetFloat(core::NameId name) const { return Get(name, 0); }
  core::Color GetColor(core::NameId name) const;
  core::Vector4 GetVector(core::NameId name) const;
  std::vector<float> GetFloats(core::NameId name) const;
  std::vector<core::Vector4> GetVectors(core::NameId name) const;
  core::Vector2 GetTextureOffset(core::NameId name) const;
  core::Vector2 GetTextureScale(core::NameId name) const;

  // What shaders read: the numbers behind a name, none when it isn't set.
  std::span<const float> Numbers(core::NameId name) const;
  const Texture* TextureAt(core::NameId name) const;
  std::optional<core::Vector4> ScaleAndOffset(core::NameId name) const;

 private:
  struct Entry {
    core::NameId name;
    std::array<float, 4> few{};  // up to four numbers
    uint32_t count = 0;
    std::vector<float> many;  // or more
    std::shared_ptr<Texture> texture;
    std::optional<core::Vector4> scaleAndOffset;
    std::span<const float> Numbers() const {
      return many.empty() ? std::span(few).first(count) : std::span(many);
    }
  };
  const Entry* Find(core::NameId name) const;
  Entry& At(core::NameId name);
  void Set(core::NameId name, std::span<const float> numbers);
  float Get(core::NameId name, size_t index) const;

  std::vector<Entry> _entries;  // a dozen at most, so a linear search is fastest
};

// Read by every shader for names that neither property block nor material hold.
Values& Globals();

}  // namespace render
