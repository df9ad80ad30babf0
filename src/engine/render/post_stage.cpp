/*
 * Records a camera's post effects as draws between its target and borrowed pictures.
 * PostStage::Record returns early if nothing is enabled; otherwise one Passes object serves the
 * whole stage, and the effects run in a fixed order, each reading the target as those before it
 * left it. The blurs and lights build a copy with Cover and blend it back with Lay, while the
 * colour pass replaces the target from a copy. Several effects change one Values object from pass
 * to pass, so a value must be set before the pass that needs it.
 */
#include "engine/render/post_stage.h"

#include <random>

#include "engine/core/time.h"
#include "engine/core/transform.h"
#include "engine/render/camera.h"
#include "engine/render/depth_texture.h"
#include "engine/render/filters.h"
#include "engine/render/post_looks.h"

namespace render {

using core::Matrix4x4;
using core::Quaternion;
using core::Vector2;
using core::Vector3;
using core::Vector4;

namespace {

// Records passes that draw one picture from another, and holds the temporary pictures.
class Passes {
 public:
  // Keeps references to the list, the camera and its target, so it must not outlive them.
  Passes(DrawList& list, const Camera& camera) : camera(camera), target(camera.Target()), _list(list) {}
  ~Passes() {
    // Pictures go back only when the whole stage is recorded. A copy of this object would return
    // them a second time, hence the deleted copy constructor.
    for (auto& taken : _taken) ReturnTarget(std::move(taken));
  }
  Passes(const Passes&) = delete;

  const RenderTarget& Take(int width, int height) {
    // A small target divided by 4 or shifted can reach 0, so sizes are held at 1 or more. The
    // reference points at the picture, not into _taken, and stays valid when the vector grows.
    return *_taken.emplace_back(BorrowTarget(std::max(1, width), std::max(1, height)));
  }
  Draw& Cover(const Look& look, const Texture& from, const RenderTarget& into, const Values& values) {
    // Clears to transparent black, so that nothing of a borrowed picture's earlier use shows
    // through.
    _list.Into(into, {.color = std::array<float, 4>{}, .depth = false});
    return Filter(look, from, values);
  }
  // Draws over the target's picture with premultiplied alpha: colours with alpha 0 add light.
  Draw& Lay(const Look& look, const Texture& from, const Values& values) {
    // Gives no clear colour, so the picture stays and each pixel becomes new + old * (1 - alpha).
    _list.Into(target, {.depth = false});
    Draw& draw = Filter(look, from, values);
    draw.blend = Blend::Over;
    return draw;
  }
  // Shrinks the target's picture by halves, so that every pixel counts. Otherwise thin lines would look torn.
  const RenderTarget& Shrunk(int divisor) {
    const RenderTarget* picture = &target;
    // Divisor 4 gives two passes, to a half and then a quarter; 1 gives one copy in full size.
    // Other divisors round down to a power of two: 3 yields a half.
    for (int by = divisor == 1 ? 1 : 2; by <= divisor; by *= 2) {
      const RenderTarget& smaller = Take(target.Width() / by, target.Height() / by);
      Cover(Blur(), *picture, smaller, {});
      picture = &smaller;
    }
    return *picture;
  }

  const Camera& camera;
  const RenderTarget& target;

 private:
  Draw& Filter(const Look& look, const Texture& from, const Values& values) {
    const Values* one = &values;
    return AddFilter(_list, look, from, {&one, 1});
  }
  DrawList& _list;
  std::vector<std::shared_ptr<RenderTarget>> _taken;
};

// Turns a distance in pixels of this picture into texture coordinates, so the picture passed must
// be the one the distance is meant for.
Vector4 Texel(const Texture& picture, float x, float y) {
  return {x / float(picture.Width()), y / float(picture.Height()), 0, 0};
}

// The lower limit for fade prevents a division by zero; with fade 0, full blur starts a millimetre
// outside the sharp range. The last argument follows the order of FocusMode.
Values ForDepth(const Camera& camera, float distance, float size, float fade, int what) {
  Values values;
  values.SetVector("_Focus", {distance, size / 2, 1 / std::max(fade, 1e-3f), float(what)});
  values.SetVector("_Planes", {camera.nearPlane, camera.farPlane, camera.orthographic ? 1.f : 0.f, 0});
  return values;
}

void Record(const DOF& dof, Passes& passes) {
  using enum BlurMode;
  const Texture& depth = DepthOf(passes.target);
  const int width = passes.target.Width() / 4, height = passes.target.Height() / 4;
  Values values = ForDepth(passes.camera, dof.focusDistance, dof.focusSize, dof.focusFade, 0);
  // Changes the shared values and hands them on, so everything set for an earlier pass still holds
  // in the next.
  const auto choose = [&](LensPass pass) -> const Values& {
    values.SetInt("_Pass", int(pass));
    return values;
  };
  if (dof.debug) {
    // Replaces the whole list of textures. Show reads only the depth, so the first slot can stay
    // null.
    passes.Lay(LensFilter(), passes.target, choose(LensPass::Show)).textures = {nullptr, &depth};
    return;
  }
  const RenderTarget& a = passes.Take(width, height);
  // Gather samples half of this to either side, here one pixel, which puts the four samples in the
  // middle of the quarters of a 4 x 4 block.
  values.SetVector("_Radius", Texel(passes.target, 2, 2));
  passes.Cover(LensFilter(), passes.target, a, choose(LensPass::Gather)).textures[1] = &depth;
  values.SetInt("_BlurSamples", dof.blurSamples);
  // Each line gets a new picture, as several results are needed side by side. With 5 samples and
  // range 0.5 a line reaches 2.5 pixels of the copy each way, about 10 of the target, where the
  // blur is full.
  const auto along = [&](const RenderTarget& from, Vector2 way) -> const RenderTarget& {
    const RenderTarget& into = passes.Take(width, height);
    values.SetVector("_BlurDir", Texel(into, way.x * dof.blurRange, way.y * dof.blurRange));
    passes.Cover(LensFilter(), from, into, choose(LensPass::Line));
    return into;
  };
  // Blurring along two lines gives a parallelogram. Two parallelograms, joined, give the other shapes.
  constexpr float slant = 0.7071f;
  const RenderTarget *first = nullptr, *second = nullptr;
  if (dof.blurMode == Box) {
    first = &along(along(a, {slant, slant}), {-slant, slant});
  } else if (dof.blurMode == Hexagon) {
    // Both parallelograms lean from the same horizontal line, one to each side. Their overlap,
    // taken with min, is 2 wide in the middle and 1 at the top and bottom, which is a hexagon.
    const RenderTarget& line = along(a, {1, 0});
    first = &along(line, {-0.5f, 1});
    second = &along(line, {0.5f, 1});
  } else {
    // An octagon is the overlap of an upright square and one turned by 45 degrees. A star is the
    // union of two slanted parallelograms, so it is joined with max.
    const bool star = dof.blurMode == Star;
    first = &along(along(a, {1, 0}), star ? Vector2{slant, slant} : Vector2{0, 1});
    second = &along(along(a, star ? Vector2{0, 1} : Vector2{slant, slant}), {-slant, slant});
  }
  values.SetInt("_Joined", dof.blurMode == Box ? 0 : dof.blurMode == Star ? 2 : 1);
  // Mix reads the depth and the last two slots. For a box the second one is null, and _Joined 0
  // leaves it out.
  passes.Lay(LensFilter(), a, choose(LensPass::Mix)).textures = {&a, &depth, first, second};
}

// Returns samples on a disc, each at a random angle.
std::vector<Vector4> OffsetsOf(LensSamples samples) {
  // Must not exceed the size of _Offsets in LensFilter. The fixed seed gives the same pattern on
  // each run.
  constexpr int count = 64;
  std::mt19937 random(1);
  std::uniform_real_distribution<float> angle(0, 2 * core::kPi), share(0, 1);
  std::vector<Vector4> offsets;
  for (int i = 1; i <= count; ++i) {
    const float turn = angle(random);
    // The root spreads samples evenly by area: sample 16 of 64 lies at sqrt(0.25) = 0.5, so a
    // quarter of them covers the inner quarter of the disc. Taking 1 - share keeps the length off
    // 0, by which the last component is divided.
    const float length =
        std::sqrt(samples == LensSamples::Random ? 1 - share(random) : float(i) / float(count));
    offsets.push_back({length * std::sin(turn), length * std::cos(turn), length, 1 / length});
  }
  std::ranges::shuffle(offsets, random);  // so that the first few are as evenly spread as all
  return offsets;
}

// Each pixel holds a direction, moved from -1..1 to 0..1, which Spiral undoes: turn 0 is stored as
// (1, 0.5) and read as (1, 0). Point filtering keeps neighbours from mixing into shorter vectors,
// and repeating lets 64 pixels tile the whole target.
const Texture& Turns() {
  static const auto texture = [] {
    auto made = std::make_shared<Texture>(64, 64);
    made->filter = Filter::Point;
    made->wrap = Wrap::Repeat;
    std::mt19937 random(2);
    std::uniform_real_distribution<float> angle(0, 2 * core::kPi);
    for (int i = 0; i < 64 * 64; ++i) {
      const float turn = angle(random);
      made->SetPixel(i % 64, i / 64, {std::cos(turn) * 0.5f + 0.5f, std::sin(turn) * 0.5f + 0.5f, 0, 1});
    }
    return made;
  }();
  return *texture;
}

void Record(const DepthOfFieldOV& lens, Passes& passes) {
  // Indexed by LensSamples, so the order must match that enum.
  static const std::array patterns{OffsetsOf(LensSamples::Spiral), OffsetsOf(LensSamples::Random)};
  const std::vector<Vector4>& offsets = patterns[size_t(lens.samples)];
  const Texture& depth = DepthOf(passes.target);
  const float distance =
      lens.focusTarget ? Distance(passes.camera.GetTransform().Position(), lens.focusTarget->Position()) : 10;
  Values values = ForDepth(passes.camera, distance, lens.focusSize, lens.focusFade, int(lens.focusMode));
  const auto choose = [&](LensPass pass) -> const Values& {
    values.SetInt("_Pass", int(pass));
    return values;
  };
  if (lens.debug) {
    passes.Lay(LensFilter(), passes.target, choose(LensPass::Show)).textures = {nullptr, &depth};
    return;
  }
  const int by = std::max(1, lens.downsample);
  const int width = passes.target.Width() / by, height = passes.target.Height() / by;
  const RenderTarget &gathered = passes.Take(width, height), &blurred = passes.Take(width, height);
  values.SetVector("_Radius", Texel(passes.target, float(by) / 2, float(by) / 2));
  passes.Cover(LensFilter(), passes.target, gathered, choose(LensPass::Gather)).textures[1] = &depth;
  // The shader loops up to this number, so the limit keeps it within the offsets.
  values.SetInt("_BlurSamples", std::clamp(lens.numSamples, 1, int(offsets.size())));
  const float radius = lens.blurRadius * 0.01f;
  // Reuses _Radius, so it has to follow Gather. Scaling x by height / width keeps the disc round:
  // at 1920 x 1080, radius 1 is 0.01 * 1080 = 10.8 pixels up and 0.005625 * 1920 = 10.8 across.
  values.SetVector("_Radius", {radius * float(height) / float(width), radius, 0, 0});
  values.SetVectors("_Offsets", offsets);
  passes.Cover(LensFilter(), gathered, blurred, choose(LensPass::Spiral)).textures[1] = &Turns();
  passes.Lay(LensFilter(), gathered, choose(LensPass::Mix)).textures = {&gathered, &depth, &blurred, nullptr};
}

void Record(const TiltShiftBlur& blur, Passes& passes) {
  Values band;
  const float angle = blur.angle * core::kDegreesToRadians;
  band.SetVector("_Direction", {std::cos(angle), std::sin(angle), blur.offset, blur.smoothstep ? 1.f : 0.f});
  band.SetVector("_Ranges", {blur.start, 1 / std::max(blur.range, 1e-3f), 0, 0});
  band.SetVector("_Gain", {blur.debug ? 0 : blur.opacity, blur.opacity, 0, 0});
  const RenderTarget& small = passes.Shrunk(std::clamp(blur.resolution, 1, 8));
  const RenderTarget& between = passes.Take(small.Width(), small.Height());
  // None is 0 and skips the loop, leaving just the shrunk copy. Each round goes across into the
  // second picture and back up into the first, so the result always ends in small. The second
  // round samples twice as far apart.
  for (int pass = 1; pass <= int(blur.passes); ++pass) {
    Values across, up;
    across.SetVector("_Offsets", Texel(small, blur.intensity * float(pass), 0));
    up.SetVector("_Offsets", Texel(small, 0, blur.intensity * float(pass)));
    passes.Cover(Blur(), small, between, across);
    passes.Cover(Blur(), between, small, up);
  }
  passes.Lay(Blur(), small, band);
}

const Values& Choose(Values& values, LightPass pass) {
  values.SetInt("_Pass", int(pass));
  return values;
}

// Draws light into smaller and smaller copies, then back up again. Returns the largest one.
const RenderTarget& Spread(Passes& passes, int levels, bool skipHalf, LightPass first, Values& values) {
  // Six levels without the half size run from 1/4 to 1/128 of the target. With it, there are seven
  // from 1/2, again down to 1/128, so the width of the light stays alike.
  const int count = std::max(1, levels + (skipHalf ? 0 : 1)), shift = skipHalf ? 2 : 1;
  std::vector<const RenderTarget*> pyramid;
  const auto draw = [&](const Texture& from, const RenderTarget& into, LightPass pass, float reach) {
    values.SetVector("_Reach", Texel(from, reach, reach));
    passes.Cover(LightFilter(), from, into, Choose(values, pass));
  };
  for (int i = 0; i < count; ++i) {
    pyramid.push_back(
        &passes.Take(passes.target.Width() >> (i + shift), passes.target.Height() >> (i + shift)));
    // Only the first step reads the target and may apply the threshold; later ones shrink the copy
    // before them.
    draw(i ? *pyramid[size_t(i) - 1] : passes.target, *pyramid.back(), i ? LightPass::Shrink : first, 1);
  }
  // Cover clears the larger copy, so its former content is replaced, not added to. With a single
  // level the loop doesn't run.
  for (size_t i = pyramid.size() - 1; i > 0; --i) draw(*pyramid[i], *pyramid[i - 1], LightPass::Grow, 0.5f);
  return *pyramid[0];
}

template <class T>
Values ForBloom(const T& bloom) {
  Values values;
  values.SetFloat("_Threshold", bloom.threshold);
  values.SetFloat("_Softness", bloom.softness);
  values.SetFloat("_BloomIntensity", bloom.bloomIntensity);
  return values;
}
LightPass First(PrefilterMode mode) {
  return mode == PrefilterMode::Alpha ? LightPass::Alpha : LightPass::Color;
}

// Called after the light is finished. The full-size copy lets the shader weaken the light by what
// the target already shows.
void AddLight(Passes& passes, const RenderTarget& light, LightPass pass, Values& values) {
  const RenderTarget& source = passes.Shrunk(1);  // a copy, as a target can't be read while it is drawn into
  passes.Lay(LightFilter(), light, Choose(values, pass)).textures[1] = &source;
}

void Record(const BloomDual& bloom, Passes& passes) {
  Values values = ForBloom(bloom);
  const auto& light =
      Spread(passes, bloom.blurLevels, bloom.skipHalfResolution, First(bloom.prefilterMode), values);
  AddLight(passes, light, bloom.debug ? LightPass::Show : LightPass::Add, values);
}

void Record(const BloomGaussian& bloom, Passes& passes) {
  // One sample would make GaussianBlurWeights divide 0 by 0, and more than MaxSamples wouldn't fit
  // _BlurWeights.
  const int samples = std::clamp(bloom.blurSamples, 2, BloomGaussian::MaxSamples);
  Values values = ForBloom(bloom);
  values.SetInt("_BlurSamples", samples);
  values.SetVectors("_BlurWeights", BloomGaussian::GaussianBlurWeights(samples));
  const int width = passes.target.Width() / 4, height = passes.target.Height() / 4;
  const RenderTarget &light = passes.Take(width, height), &between = passes.Take(width, height);
  values.SetVector("_Reach", Texel(passes.target, 1, 1));
  passes.Cover(LightFilter(), passes.target, light, Choose(values, First(bloom.prefilterMode)));
  // Blurs across and then up, ending in light again; with None the light stays unblurred.
  for (int pass = 0; pass < int(bloom.blurPasses); ++pass) {
    values.SetVector("_BlurDir", Texel(light, 1, 0));
    passes.Cover(LightFilter(), light, between, Choose(values, LightPass::Curve));
    values.SetVector("_BlurDir", Texel(light, 0, 1));
    passes.Cover(LightFilter(), between, light, Choose(values, LightPass::Curve));
  }
  AddLight(passes, light, bloom.debug ? LightPass::Show : LightPass::Add, values);
}

void Record(const OuterGlow& glow, Passes& passes) {
  Values values;
  values.SetFloat("_GlowIntensity", glow.intensity * 3 + 1);
  values.SetColor("_GlowColor", glow.glowColor);
  // Starts with Shrink instead of a threshold, so the plain alpha is spread. The glow is what
  // reaches past its edge.
  const auto& light = Spread(passes, glow.blurLevels, glow.skipHalfResolution, LightPass::Shrink, values);
  AddLight(passes, light, LightPass::Glow, values);
}

void RecordColors(const PostStage& post, Passes& passes) {
  Values values;
  // Binds by position: reordering the fields of ColorCorrectEffect would silently swap these
  // names.
  const auto& [enabled, tint, factor, brightness, contrast, saturation, exposure, hue] = post.colors;
  const Matrix4x4 matrix = enabled ? post.colors.Matrix() : Matrix4x4::Identity;
  values.SetMatrix("_ColorCorrectMatrix", matrix);
  values.SetVector("_ColorTint", {tint.r, tint.g, tint.b, enabled ? factor : 0});
  if (const auto& ring = post.distortion; ring.IsRunning()) {
    const float t = float(core::Time::Now() - ring.startTime) / ring.duration;
    // Half the ring's size along the camera's right is projected with the centre, so the ring
    // shrinks on screen with distance.
    const Vector3 right = passes.camera.GetTransform().Right() * (ring.size / 2);
    const Vector3 center = passes.camera.WorldToViewport(ring.position);
    const Vector3 edge = passes.camera.WorldToViewport(ring.position + right);
    const float size = Vector2{edge.x - center.x, edge.y - center.y}.Magnitude();
    values.SetVector("_ScreenPos", {center.x, center.y, center.z, ring.distortionTex ? 1.f : 0.f});
    values.SetFloat("_Aspect", 1 / passes.camera.Aspect());
    // The size curve starts at 0 and the shader divides by _Size, so a small rest is added.
    values.SetFloat("_Size", ring.sizeAnim.Evaluate(t) * 2 * size + 0.001f);
    // A centre behind the camera would still project to some place, so its ring is switched off.
    values.SetFloat("_Intensity", center.z > 0 ? ring.intensityAnim.Evaluate(t) * ring.intensity : 0);
  }
  const Texture* table = post.grade.LUT.get();
  if (table) values.SetVector("_Lut", {float(table->Height()), post.grade.intensity, 0, 0});
  const RenderTarget& source = passes.Shrunk(1);
  // Cover clears the target, so the source has to be copied before this.
  passes.Cover(ColorFilter(), source, passes.target, values).textures = {&source, table,
                                                                         post.distortion.distortionTex.get()};
}

}  // namespace

const DepthTexture& DepthOf(const RenderTarget& target) {
  static std::vector<std::unique_ptr<DepthTexture>> pictures;
  // Entries without a target go first, before a search by address. The unique_ptr keeps each depth
  // picture in place when the vector grows, so returned references survive that.
  std::erase_if(pictures, [](const auto& picture) { return !picture->Of(); });
  for (const auto& picture : pictures)
    if (picture->Of() == &target) return *picture;
  return *pictures.emplace_back(std::make_unique<DepthTexture>(target));
}

std::vector<Vector4> BloomGaussian::GaussianBlurWeights(int numSamples) {
  const int n = numSamples, taps = 2 * n - 1;
  constexpr double deviations = 2.25;
  std::vector<float> weights;
  float total = 0;
  for (int i = 0; i < taps; ++i) {
    const double x = i * deviations / (2 * n - 2);
    weights.push_back(float(std::exp(-x * x / 2) * 0.3989422804014327));
    // Steps beside the middle count twice, once for each side, so the weights of the full curve
    // add up to 1.
    total += weights.back() * (i ? 2.f : 1.f);
  }
  for (float& weight : weights) weight /= total;
  std::vector<Vector4> samples{{weights[0], 0, 0, 0}};
  for (int i = 1; i < taps; i += 2) {
    // Joins steps 1 and 2, 3 and 4 and so on; taps is odd, so a partner exists. For n = 2 the
    // weights are about 0.450, 0.239 and 0.036, and the pair becomes weight 0.275 at distance
    // 1.13, nearer to the heavier step.
    const float a = weights[size_t(i)], b = weights[size_t(i) + 1];
    samples.push_back({a + b, (a * float(i) + b * float(i + 1)) / (a + b), 0, 0});
  }
  return samples;
}

void HitDistortion::TriggerDistortion(Vector3 worldPosition) {
  // There is one ring: a new hit moves it and starts it over.
  position = worldPosition;
  startTime = core::Time::Now();
}
// Also rejects a duration of 0, by which RecordColors divides.
bool HitDistortion::IsRunning() const { return duration > 0 && core::Time::Now() - startTime < duration; }

// Colours are rotated so that grey lies along z. Then contrast and exposure change z, saturation changes x
// and y, and the hue is a rotation about z.
Matrix4x4 ColorCorrectEffect::Matrix() const {
  constexpr float middle = 0.8660254f;  // halfway from black to white
  const Quaternion upright = Quaternion::FromTo(Vector3::One.Normalized(), Vector3::Forward);
  const auto turn = [](Quaternion by) { return Matrix4x4::TRS({}, by, Vector3::One); };
  // Applies from right to left. With contrast 2, white at z 1.732 moves to 0.866 * 2 + 0.866 =
  // 2.598 while middle grey stays; saturation 0 drops x and y and leaves grey. Exposure comes
  // after brightness and scales it too.
  return turn(Inverse(upright)) * Matrix4x4::Scale({1, 1, colorExposure}) *
         turn(Quaternion::AngleAxis(colorHue, Vector3::Forward)) *
         Matrix4x4::Translate({0, 0, colorBrightness + middle}) *
         Matrix4x4::Scale({colorSaturation, colorSaturation, colorContrast}) *
         Matrix4x4::Translate({0, 0, -middle}) * turn(upright);
}

void PostStage::Record(DrawList& list, const Camera& camera) const {
  const bool isGraded = grade.LUT && grade.intensity > 0;
  const bool changesColors = colors.enabled || isGraded || distortion.IsRunning();
  if (!dof.enabled && !depthOfField.enabled && !tiltShift.enabled && !bloom.enabled &&
      !gaussianBloom.enabled && !glow.enabled && !changesColors)
    return;
  Passes passes(list, camera);
  // The member function hides the free functions of the same name, hence the namespace.
  if (dof.enabled) render::Record(dof, passes);
  if (depthOfField.enabled) render::Record(depthOfField, passes);
  if (tiltShift.enabled) render::Record(tiltShift, passes);
  if (bloom.enabled) render::Record(bloom, passes);
  if (gaussianBloom.enabled) render::Record(gaussianBloom, passes);
  if (glow.enabled) render::Record(glow, passes);
  if (changesColors) RecordColors(*this, passes);
}

}  // namespace render
