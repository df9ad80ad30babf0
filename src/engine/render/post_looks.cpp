/*
 * Builds the shaders behind the post stage's light, lens and colour passes, each as a static made
 * on first use and shared by later calls. A common vertex part covers the whole target, and in the
 * light and lens shaders main then branches on _Pass. Its numbers are the positions in LightPass
 * and LensPass, so reordering those enums changes what a pass draws. Textures are bound by their
 * position in each look's list, and callers fill them in that order.
 */
#include "engine/render/post_looks.h"

namespace render {
namespace {

// gl_VertexID 0 to 3 gives the corners (0,0), (1,0), (0,1) and (1,1), so no vertex data is read.
// The text stops after #else, inside the fragment branch, so whatever is appended must supply that
// branch and the closing #endif.
constexpr std::string_view Corners = R"(
VARYING vec2 uv;
#ifdef VERTEX
void main() {
  uv = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#else
)";

}  // namespace

// _Reach is the distance of the four samples that are mixed when a picture shrinks or grows.
const Look& LightFilter() {
  // With threshold 1 and softness 0.2 the knee is about 0.2: light 0.8 gives nothing, 1.0 keeps 5
  // %, and from 1.2 on the excess over the threshold counts in full. The 1e-4 terms prevent a
  // division by zero for softness 0 or black. Add returns light * (1 - source) with alpha 0, so
  // blending it over a source of at most 1 doesn't pass 1; Show returns alpha 1 and replaces the
  // picture. Glow is scaled by 1 - the source's alpha and so stays off opaque places.
  static const Look look("Light", {}, {}, {"_MainTex", "_SourceTex"},
                         {{"_Pass", {}},
                          {"_Reach", {}},
                          {"_Threshold", {}},
                          {"_Softness", {}},
                          {"_BloomIntensity", {}},
                          {"_GlowIntensity", {}},
                          {"_GlowColor", {1, 1, 1, 1}},
                          {"_BlurDir", {}},
                          {"_BlurSamples", {}},
                          {"_BlurWeights", {}, 16}},
                         std::string(Corners) + R"(
vec4 Mixed() {
  vec2 r = _Reach.xy, s = vec2(r.x, -r.y);
  return (texture(_MainTex, uv + r) + texture(_MainTex, uv - r) + texture(_MainTex, uv + s) +
          texture(_MainTex, uv - s)) * 0.25;
}
// Returns how much of the color is brighter than the threshold, with a soft transition.
vec4 Bright(vec4 color, float light) {
  float knee = _Threshold.x * _Softness.x + 1e-4;
  float soft = clamp(light - _Threshold.x + knee, 0.0, 2.0 * knee);
  soft = soft * soft / (4.0 * knee);
  return color * (max(soft, light - _Threshold.x) / max(light, 1e-4));
}
void main() {
  int step = int(_Pass.x);
  if (step == 0) {
    vec4 color = Mixed();
    result = Bright(color, dot(color.rgb, vec3(0.2126, 0.7152, 0.0722)));
  } else if (step == 1) {
    vec4 color = Mixed();
    result = Bright(color, color.a);
  } else if (step <= 3) {
    result = Mixed();
  } else if (step == 4) {
    vec4 sum = texture(_MainTex, uv) * _BlurWeights[0].x;
    for (int i = 1; i < int(_BlurSamples.x); ++i) {
      vec2 away = _BlurDir.xy * _BlurWeights[i].y;
      sum += (texture(_MainTex, uv + away) + texture(_MainTex, uv - away)) * _BlurWeights[i].x;
    }
    result = sum;
  } else if (step <= 6) {
    vec3 light = min(texture(_MainTex, uv).rgb * _BloomIntensity.x, 1.0);
    result = step == 6 ? vec4(light, 1.0) : vec4(light * (1.0 - texture(_SourceTex, uv).rgb), 0.0);
  } else {
    float light = min(texture(_MainTex, uv).a * _GlowIntensity.x, 1.0) * _GlowColor.a;
    light *= 1.0 - texture(_SourceTex, uv).a;
    result = vec4(_GlowColor.rgb * light, light);
  }
}
#endif
)");
  return look;
}

// _Focus: its distance, half of the sharp range, 1 / the distance to full blur, and what is blurred: 0
// everything, 1 only what is behind the focus, 2 only what is in front of it. _Planes: near, far, 1 if
// orthographic.
// The small copy's alpha says how blurred a place is, so that sharp places don't spill over.
const Look& LensFilter() {
  // With focus 10, half range 1.5 and fade 3, a place 13 m away is blurred by (3 - 1.5) / 3 = 0.5.
  // Gather weights its samples by blur, so sharp colours hardly enter the copy; Line and Spiral
  // scale their reach by the pixel's own alpha and weight each sample by its alpha. The 1e-3 and
  // 0.01 keep the divisors above zero where all is sharp. Mix works out the cover again from the
  // depth for each pixel of the target. In Spiral, _DepthTex holds random turns, not depth.
  static const Look look("Lens", {}, {}, {"_MainTex", "_DepthTex", "_BlurTexture", "_BlurTexture2"},
                         {{"_Pass", {}},
                          {"_Focus", {}},
                          {"_Planes", {}},
                          {"_BlurDir", {}},
                          {"_BlurSamples", {}},
                          {"_Radius", {}},
                          {"_Joined", {}},
                          {"_Offsets", {}, 64}},
                         std::string(Corners) + R"(
float BlurredAt(vec2 place) {
  float depth = texture(_DepthTex, place).r, near = _Planes.x, far = _Planes.y;
  float away = _Planes.z > 0.0 ? mix(near, far, depth) : near * far / (far - depth * (far - near));
  away -= _Focus.x;
  if ((_Focus.w == 1.0 && away < 0.0) || (_Focus.w == 2.0 && away > 0.0)) return 0.0;
  return clamp((abs(away) - _Focus.y) * _Focus.z, 0.0, 1.0);
}
float Blurred() { return BlurredAt(uv); }
void main() {
  int step = int(_Pass.x);
  if (step == 0) {
    vec4 sum = vec4(0.0);
    for (int i = 0; i < 4; ++i) {
      vec2 place = uv + _Radius.xy * vec2(i & 1, i >> 1) - _Radius.xy * 0.5;
      float cover = BlurredAt(place);
      sum += vec4(texture(_MainTex, place).rgb, 1.0) * (cover + 1e-3);
    }
    result = vec4(sum.rgb / sum.a, sum.a * 0.25);
  } else if (step == 1) {
    vec4 here = texture(_MainTex, uv), sum = vec4(here.rgb, 1.0) * 0.01;
    int count = int(_BlurSamples.x);
    for (int i = -count; i <= count; ++i) {
      vec4 there = texture(_MainTex, uv + _BlurDir.xy * (float(i) * here.a));
      sum += vec4(there.rgb, 1.0) * there.a;
    }
    result = vec4(sum.rgb / sum.a, here.a);
  } else if (step == 2) {
    vec4 here = texture(_MainTex, uv), sum = vec4(here.rgb, 1.0) * 0.01;
    vec2 turn = texture(_DepthTex, gl_FragCoord.xy / 64.0).rg * 2.0 - 1.0;
    mat2 turned = mat2(turn.x, turn.y, -turn.y, turn.x);
    for (int i = 0; i < int(_BlurSamples.x); ++i) {
      vec4 there = texture(_MainTex, uv + turned * _Offsets[i].xy * _Radius.xy * here.a);
      sum += vec4(there.rgb, 1.0) * there.a;
    }
    result = vec4(sum.rgb / sum.a, here.a);
  } else if (step == 3) {
    vec3 color = texture(_BlurTexture, uv).rgb, other = texture(_BlurTexture2, uv).rgb;
    color = _Joined.x == 1.0 ? min(color, other) : _Joined.x == 2.0 ? max(color, other) : color;
    float cover = Blurred();
    result = vec4(color * cover, cover);
  } else {
    result = vec4(vec3(Blurred()), 1.0);
  }
}
#endif
)");
  return look;
}

// The ring moves the place that is read before any colour is changed. Distance is measured in
// units of _Size, and sin(far * 2 pi) is 0 at the centre, halfway and at the edge, so the waves
// meet the still picture without a seam. The matrix's fourth column is multiplied by alpha, so
// added brightness leaves fully transparent black places black.
const Look& ColorFilter() {
  // For a table of size 16, blue 0.5 becomes 7.5, so squares 7 and 8 are mixed half and half; for
  // blue 1 the second square is held at 15. Red and green land on pixel centres, from 0.5 / 16 to
  // 15.5 / 16, so that filtering doesn't pull in a neighbouring square.
  static const Look look("Colors", {}, {}, {"_MainTex", "_LutTex", "_NormalTex"},
                         {{"_ColorCorrectMatrix", {}, 4},
                          {"_ColorTint", {}},
                          {"_Lut", {}},
                          {"_ScreenPos", {}},
                          {"_Aspect", {1, 0, 0, 0}},
                          {"_Size", {}},
                          {"_Intensity", {}}},
                         std::string(Corners) + R"(
// Returns the color that the table has for this one. _Lut: the size of the table's squares in pixels, the strength.
vec3 LookedUp(vec3 color) {
  float size = _Lut.x, blue = color.b * (size - 1.0), square = floor(blue);
  vec2 at = (color.rg * (size - 1.0) + 0.5) / size;
  vec3 first = texture(_LutTex, vec2((at.x + square) / size, at.y)).rgb;
  vec3 second = texture(_LutTex, vec2((at.x + min(square + 1.0, size - 1.0)) / size, at.y)).rgb;
  return mix(first, second, blue - square);
}
void main() {
  vec2 at = uv;
  if (_Intensity.x > 0.0) {
    vec2 place = (uv - _ScreenPos.xy) * vec2(1.0, _Aspect.x) / _Size.x;
    float far = length(place);
    vec2 way = place * sin(far * 6.2831853);
    if (_ScreenPos.w > 0.0) way = texture(_NormalTex, place * 0.5 + 0.5).rg * 2.0 - 1.0;
    if (far < 1.0) at -= way * _Size.x * _Intensity.x / vec2(1.0, _Aspect.x);
  }
  vec4 picture = texture(_MainTex, at);
  vec3 color = picture.rgb;
  color = (_ColorCorrectMatrix[0] * color.r + _ColorCorrectMatrix[1] * color.g + _ColorCorrectMatrix[2] * color.b +
           _ColorCorrectMatrix[3] * picture.a).rgb;
  color = clamp(mix(color, color * _ColorTint.rgb, _ColorTint.a), 0.0, 1.0);
  if (_Lut.y > 0.0) color = mix(color, LookedUp(color), _Lut.y);
  result = vec4(color, picture.a);
}
#endif
)");
  return look;
}

}  // namespace render
