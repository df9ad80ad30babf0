#include "engine/render/material.h"

#include "engine/render/looks.h"

namespace render {

std::string Look::Declare(const std::vector<Property>& properties) {
  std::string text(ViewDeclaration);
  if (properties.empty()) return text;
  text += "layout(std140) uniform Object {\n";
  for (const Property& property : properties) {
    text += "  vec4 " + std::string(property.name);
    if (property.count > 1) text += "[" + std::to_string(property.count) + "]";
    text += ";\n";
  }
  return text + "};\n";
}

Look::Look(std::string name, std::vector<InputField> vertex, std::vector<InputField> instance,
           std::vector<std::string_view> textures, std::vector<Property> properties, std::string code)
    : _properties(std::move(properties)),
      _shader(std::move(name), std::move(vertex), std::move(instance), std::move(textures),
              Declare(_properties) + code) {
  for (const Property& property : _properties) {
    _names.emplace_back(property.name);
    const bool places = property.name.ends_with("_ST");
    _placed.emplace_back(places ? property.name.substr(0, property.name.size() - 3) : std::string_view());
    _size += size_t(property.count);
  }
  for (const auto texture : _shader.textures) _textures.emplace_back(texture);
}

void Look::Fill(std::span<const Values* const> from, std::vector<core::Vector4>& block) const {
  block.assign(_size, {});
  core::Vector4* place = block.data();
  for (size_t i = 0; i < _names.size(); ++i) {
    const size_t room = size_t(_properties[i].count) * 4;
    *place = _properties[i].standard;
    for (const Values* values : from)
      if (const auto numbers = values->Numbers(_names[i]); !numbers.empty()) {
        std::copy_n(numbers.begin(), std::min(room, numbers.size()), reinterpret_cast<float*>(place));
        break;
      } else if (const auto placed = values->ScaleAndOffset(_placed[i])) {
        *place = *placed;
        break;
      }
    place += _properties[i].count;
  }
}

std::array<const Texture*, 4> Look::Textures(std::span<const Values* const> from) const {
  std::array<const Texture*, 4> textures{};
  for (size_t i = 0; i < _textures.size(); ++i)
    for (const Values* values : from)
      if ((textures[i] = values->TextureAt(_textures[i]))) break;
  return textures;
}

Material::~Material() = default;

}  // namespace render
