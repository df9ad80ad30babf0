#pragma once

#include "engine/core/color.h"
#include "engine/core/curve.h"
#include "engine/core/enumeration.h"
#include "engine/core/matrix.h"
#include "engine/core/ref.h"

namespace core {
class Transform;
}

namespace render {

class Camera;
class DrawList;
class Texture;

ENUM(BlurMode, uint8_t, Box, Hexagon, Octagon, Star)
ENUM(FocusMode, uint8_t, BlurBackAndFront, BlurBack, BlurFront)
ENUM(LensSamples, uint8_t, Spiral, Random)
ENUM(BlurPasses, uint8_t, None, Single, Double)
ENUM(PrefilterMode, uint8_t, Color, Alpha)  // where light comes from: bright places, or what alpha marks

// Blurs what lies before and behind the focus. Blurred highlights take the lens's shape.
struct DOF {
  bool enabled = false;
  float focusDistance = 10, focusSize = 3, focusFade = 3;  // metres; focusFade: from sharp to full blur
  BlurMode blurMode = BlurMode::Box;
  float blurRange = 0.5f;  // pixels of the small copy between two samples
  int blurSamples = 5;
  bool debug = false;  // shows how much is blurred
};

// Like DOF, but with round highlights: it samples a whole disc, which is turned at random for each pixel.
struct DepthOfFieldOV {
  bool enabled = false;
  FocusMode focusMode = FocusMode::BlurBackAndFront;
  core::Ref<core::Transform> focusTarget;  // without one the focus lies 10 m away
  float focusSize = 1, focusFade = 1;
  float blurRadius = 1;                       // hundredths of the picture's height
  int numSamples = 24;                        // 64 at most
  LensSamples samples = LensSamples::Spiral;  // evenly over the disc, or at random
  int downsample = 1;
  bool debug = false;
};

// Blurs the picture outside a band.
struct TiltShiftBlur {
  bool enabled = false;
  float opacity = 1;   // of the blurred copy
  int resolution = 4;  // the copy is smaller by this factor: 1, 2, 4 or 8
  BlurPasses passes = BlurPasses::Single;
  float intensity = 1;          // how far samples lie apart, in pixels of the copy
  float angle = 0, offset = 0;  // the band's turn in degrees, its distance from the middle
  // Half of the band's width, and the distance from its edge to full blur. Half the picture's height is 1.
  float start = 0.1f, range = 0.8f;
  bool smoothstep = false;
  bool debug = false;  // blackens what is blurred
};

// A wide, soft light around bright places, made with a pyramid of smaller and smaller copies.
struct BloomDual {
  bool enabled = false;
  PrefilterMode prefilterMode = PrefilterMode::Color;
  float threshold = 1, softness = 0.2f;
  int blurLevels = 6;
  bool skipHalfResolution = true;
  float bloomIntensity = 1;
  bool debug = false;  // shows the light alone
};

// A narrow, even light around bright places, made with one copy of a quarter of the width.
struct BloomGaussian {
  static constexpr int MaxSamples = 16;
  bool enabled = false;
  PrefilterMode prefilterMode = PrefilterMode::Color;
  float threshold = 1, softness = 0.2f;
  BlurPasses blurPasses = BlurPasses::Double;
  int blurSamples = 6;  // 2 to MaxSamples
  float bloomIntensity = 1;
  bool debug = false;

  // Returns a bell curve of 2n − 1 steps as n samples for either side: x is the weight, y the distance from
  // the middle. A sample covers two steps, as the graphics card mixes them.
  static std::vector<core::Vector4> GaussianBlurWeights(int numSamples);
};

// A coloured light around everything in front of an empty background.
struct OuterGlow {
  bool enabled = false;
  int blurLevels = 4;
  float intensity = 0.5f;
  core::Color glowColor = core::Color::White;
  bool skipHalfResolution = true;
};

// A ring of distortion that spreads through the picture from a point in the world.
struct HitDistortion {
  float duration = 1, size = 1;  // seconds, metres
  core::Curve sizeAnim = core::Curve::Linear({{0, 0}, {1, 1}});
  float intensity = 0.5f;
  core::Curve intensityAnim = core::Curve::Linear({{0, 1}, {1, 0}});
  // How each point in the ring is moved: red to the right, green up, 0.5 not at all. Null: in waves.
  std::shared_ptr<const Texture> distortionTex;

  core::Vector3 position;
  double startTime = -1e9;  // it shows until the duration is over
  void TriggerDistortion(core::Vector3 worldPosition);
  bool IsRunning() const;
};

struct ColorCorrectEffect {
  bool enabled = false;
  core::Color colorTint = core::Color::White;
  float colorTintFactor = 0, colorBrightness = 0, colorContrast = 1, colorSaturation = 1, colorExposure = 1;
  float colorHue = 0;  // degrees

  core::Matrix4x4 Matrix() const;  // for colours as points (red, green, blue)
};

// Replaces colours by those in a table: a row of squares, one for each blue, in which red grows to the right
// and green upwards.
struct ColorGradeEffect {
  std::shared_ptr<Texture> LUT;
  float intensity = 0;
};

// The effects on a camera's finished picture, in this order. Disabled ones cost nothing.
struct PostStage {
  DOF dof;
  DepthOfFieldOV depthOfField;
  TiltShiftBlur tiltShift;
  BloomDual bloom;
  BloomGaussian gaussianBloom;
  OuterGlow glow;
  HitDistortion distortion;
  ColorCorrectEffect colors;
  ColorGradeEffect grade;

  void Record(DrawList& list, const Camera& camera) const;
};

}  // namespace render
