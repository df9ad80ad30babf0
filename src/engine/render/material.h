#pragma once

#include "engine/render/device.h"
#include "engine/render/values.h"

namespace render {

// How a material is drawn: a shader, and the values it reads by name. The shader text finds them under their
// names in the block Object, and textures as samplers; a value may be an array of `count` vectors.
class Look {
 public:
  struct Property {
    std::string_view name;
    core::Vector4 standard;
    int count = 1;
  };
  Look(std::string name, std::vector<InputField> vertex, std::vector<InputField> instance,
       std::vector<std::string_view> textures, std::vector<Property> properties, std::string code);

  const std::vector<Property>& Properties() const { return _properties; }
  const Shader& GetShader() const { return _shader; }

  // Fills the block Object. Takes each value from the first list in `from` that has its name, or else the
  // property's standard value.
  void Fill(std::span<const Values* const> from, std::vector<core::Vector4>& block) const;
  // Returns the texture for each sampler.
  std::array<const Texture*, 4> Textures(std::span<const Values* const> from) const;

 private:
  static std::string Declare(const std::vector<Property>& properties);
  std::vector<Property> _properties;
  std::vector<core::NameId> _names, _textures;
  std::vector<core::NameId> _placed;  // by property: the texture that it places, "_MainTex" for "_MainTex_ST"
  size_t _size = 0;
  Shader _shader;
};

// Solid things in two-tone light, with a dark outline. Vertices hold the lit, the shaded and the outline
// colour. _Color tints them, _OutlineWidth scales the outline, _Shadowed is how much of the sun's shadow
// falls on the surface, _AnimGold where a golden glint lies: −1 on what faces west, 1 on what faces east.
const Look& Toon();
// Unshaded things: particles, trails, lines, sprites, texts. Colours cover, or add light if _Additive is 1.
const Look& Glow();
// Blurs whole pictures, or all but a band, and can brighten them. See looks.cpp for its values.
const Look& Blur();

// Draw order: lower queues first; those above LastSolid from far to near, over what has been drawn.
enum Queue : int { Background = 1000, Solid = 2000, LastSolid = 2500, Transparent = 3000, Overlay = 4000 };

// A look with its values. "_ZTest" (4 nearer or equal, 8 always) and "_ZWrite" (0 or 1) steer the depth
// buffer.
class Material : public core::Object, public Values {
 public:
  explicit Material(const Look& look = Toon(), int renderQueue = Queue::Solid)
      : renderQueue(renderQueue), _look(&look) {}
  Material(const Material& other)
      : core::Object(),
        Values(other),
        name(other.name),
        renderQueue(other.renderQueue),
        overrideTags(other.overrideTags),
        _look(other._look) {}
  ~Material() override;

  std::string name;
  int renderQueue;
  std::map<std::string, std::string> overrideTags;  // for other code to find out about the material

  const Look& GetLook() const { return *_look; }

 private:
  const Look* _look;
};

}  // namespace render
