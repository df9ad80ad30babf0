#include "engine/render/looks.h"

#include "engine/render/material.h"

namespace render {

// One shader for surfaces, their outlines (the hull turned inside out, grown along `outward`) and their
// shadows.
const Look& Toon() {
  static const Look look("Toon",
                         {{Input::Float3, "position"},
                          {Input::Color, "normal"},
                          {Input::Color, "outward"},
                          {Input::Float2, "place"},
                          {Input::Color, "litColor"},
                          {Input::Color, "shadeColor"},
                          {Input::Color, "lineColor"}},
                         {{Input::Float4, "world0"},
                          {Input::Float4, "world1"},
                          {Input::Float4, "world2"},
                          {Input::Color, "tint"}},
                         {"_MainTex", "_ShadowTex"},
                         {{"_Color", {1, 1, 1, 1}},
                          {"_MainTex_ST", {1, 1, 0, 0}},
                          {"_OutlineWidth", {1, 0, 0, 0}},
                          {"_Shadowed", {}},
                          {"_Tone", {}},
                          {"_AnimGold", {-2, 0, 0, 0}}},
                         R"(
VARYING vec3 lit, shade, facing;
VARYING vec2 uv, ground;
VARYING float alpha;
#ifdef VERTEX
void main() {
  vec4 p = vec4(position, 1.0);
  vec3 n = normal.xyz * 2.0 - 1.0, outside = outward.xyz * 2.0 - 1.0;
  vec3 at = vec3(dot(world0, p), dot(world1, p), dot(world2, p));
  vec3 away = vec3(dot(world0.xyz, outside), dot(world1.xyz, outside), dot(world2.xyz, outside));
  facing = vec3(dot(world0.xyz, n), dot(world1.xyz, n), dot(world2.xyz, n));
  uv = place * _MainTex_ST.xy + _MainTex_ST.zw;
  ground = (at.xz - sun.xz * (at.y / sun.y) - shadowArea.xy) * shadowArea.zw;

  float isLine = line.w;
  vec4 color = tint * _Color;
  alpha = color.a * litColor.a;
  lit = mix(litColor.rgb, lineColor.rgb, isLine) * color.rgb;
  shade = mix(shadeColor.rgb, lineColor.rgb, isLine) * color.rgb;

  vec4 clip = viewProjection * vec4(at, 1.0);
  float width = max(line.x, line.y * eye.w * clip.w) * _OutlineWidth.x * lineColor.a * isLine;
  clip += viewProjection * vec4(away * (width * inversesqrt(max(dot(away, away), 1e-6))), 0.0);
  clip.z = (clip.z + behind.z) / (clip.w + behind.w) * clip.w;
  gl_Position = clip;
}
#else
void main() {
  vec3 n = normalize(facing);
  float light = smoothstep(-0.22, 0.62, dot(n, sun.xyz) + _Tone.x);
  vec4 picture = texture(_MainTex, uv);
  vec3 color = mix(shade, lit, light) * picture.rgb;
  float glint = (1.0 - line.w) * (1.0 - smoothstep(0.1, 0.5, abs(n.x - _AnimGold.x)));
  color = mix(color, vec3(1.0, 0.83, 0.28), glint * lit.g);
  float shadow = texture(_ShadowTex, ground).r * shadowColor.w * _Shadowed.x;
  float cover = alpha * picture.a;
  result = time.y > 0.0 ? vec4(1.0) : vec4(mix(color, shadowColor.rgb, shadow) * cover, cover);
}
#endif
)");
  return look;
}

const Look& Glow() {
  static const Look look(
      "Glow", {{Input::Float3, "position"}, {Input::Float2, "place"}, {Input::Color, "color"}}, {},
      {"_MainTex"},
      {{"_Color", {1, 1, 1, 1}}, {"_MainTex_ST", {1, 1, 0, 0}}, {"_Additive", {}}, {"_DistanceField", {}}},
      R"(
VARYING vec2 uv;
VARYING vec4 tint;
#ifdef VERTEX
void main() {
  uv = place * _MainTex_ST.xy + _MainTex_ST.zw;
  tint = color * _Color;
  gl_Position = viewProjection * vec4(position, 1.0);
}
#else
void main() {
  vec4 picture = texture(_MainTex, uv);
  float edge = fwidth(picture.r);
  if (_DistanceField.x > 0.0) picture = vec4(1.0, 1.0, 1.0, smoothstep(0.5 - edge, 0.5 + edge, picture.r));
  float cover = tint.a * picture.a;
  result = vec4(tint.rgb * picture.rgb * cover, cover * (1.0 - _Additive.x));
}
#endif
)");
  return look;
}

// Mixes five samples along _Offsets, weighted by a bell curve, and multiplies them by _Gain (colour, alpha).
// Draws only outside a band. _Direction: the cosine and sine of the band's angle, its distance from the
// middle, whether its edge is smoothed. _Ranges: where the edge starts, 1 / the edge's width.
const Look& Blur() {
  static const Look look(
      "Blur", {}, {}, {"_MainTex"},
      {{"_Offsets", {}}, {"_Gain", {1, 1, 0, 0}}, {"_Direction", {1, 0, 0, 0}}, {"_Ranges", {-9, 1, 0, 0}}},
      R"(
VARYING vec2 uv;
#ifdef VERTEX
void main() {
  uv = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#else
void main() {
  vec2 one = _Offsets.xy * 1.41, two = _Offsets.xy * 3.3;
  vec4 sum = texture(_MainTex, uv) * 0.2 + (texture(_MainTex, uv + one) + texture(_MainTex, uv - one)) * 0.3 +
             (texture(_MainTex, uv + two) + texture(_MainTex, uv - two)) * 0.1;
  vec2 place = uv * 2.0 - 1.0;
  float away = abs(place.x * _Direction.y - place.y * _Direction.x - _Direction.z);
  float outside = clamp((away - _Ranges.x) * _Ranges.y, 0.0, 1.0);
  outside = mix(outside, outside * outside * (3.0 - 2.0 * outside), _Direction.w);
  result = vec4(sum.rgb * _Gain.x, sum.a * _Gain.y) * outside;
}
#endif
)");
  return look;
}

}  // namespace render
