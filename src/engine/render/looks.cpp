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
                          {Input::Color, "lineColor"},
                          {Input::Bytes4, "bone"},
                          {Input::Color, "weight"}},
                         {{Input::Float4, "world0"},
                          {Input::Float4, "world1"},
                          {Input::Float4, "world2"},
                          {Input::Color, "tint"}},
                         {"_MainTex", "_ShadowTex"},
                         {{"_Color", {1, 1, 1, 1}},
                          {"_MainTex_ST", {1, 1, 0, 0}},
                          {"_OutlineWidth", {1, 0, 0, 0}},
                          {"_Shadowed", {}},
                          {"_Tone", {}}},
                         R"(
layout(std140) uniform Bones { vec4 bones[192]; };  // three rows a bone
VARYING vec3 lit, shade, facing;
VARYING vec2 uv, ground;
VARYING float alpha;
#ifdef VERTEX
void main() {
  vec4 p = vec4(position, 1.0);
  vec3 n = normal.xyz * 2.0 - 1.0, away = outward.xyz * 2.0 - 1.0;
  if (weight.x > 0.0) {
    vec4 row0 = vec4(0.0), row1 = vec4(0.0), row2 = vec4(0.0);
    for (int i = 0; i < 4; ++i) {
      int b = int(bone[i]) * 3;
      row0 += bones[b] * weight[i];
      row1 += bones[b + 1] * weight[i];
      row2 += bones[b + 2] * weight[i];
    }
    p = vec4(dot(row0, p), dot(row1, p), dot(row2, p), 1.0);
    n = vec3(dot(row0.xyz, n), dot(row1.xyz, n), dot(row2.xyz, n));
    away = vec3(dot(row0.xyz, away), dot(row1.xyz, away), dot(row2.xyz, away));
  }
  vec3 at = vec3(dot(world0, p), dot(world1, p), dot(world2, p));
  facing = vec3(dot(world0.xyz, n), dot(world1.xyz, n), dot(world2.xyz, n));
  uv = place * _MainTex_ST.xy + _MainTex_ST.zw;
  ground = (at.xz - sun.xz * (at.y / sun.y) - shadowArea.xy) * shadowArea.zw;
  vec4 color = tint * _Color;
  alpha = color.a * litColor.a;

  if (line.w > 0.0) {
    away = vec3(dot(world0.xyz, away), dot(world1.xyz, away), dot(world2.xyz, away));
    float distance = (viewProjection * vec4(at, 1.0)).w;
    float width = max(line.x, line.y * eye.w * distance) * _OutlineWidth.x * lineColor.a;
    at += away / max(length(away), 0.001) * width;
    gl_Position = viewProjection * vec4(at, 1.0);
    vec4 behind = viewProjection * vec4(at + forward.xyz * line.z, 1.0);
    gl_Position.z = behind.z / behind.w * gl_Position.w;
    lit = shade = lineColor.rgb * color.rgb;
  } else {
    gl_Position = viewProjection * vec4(at, 1.0);
    lit = litColor.rgb * color.rgb;
    shade = shadeColor.rgb * color.rgb;
  }
}
#else
void main() {
  float light = smoothstep(-0.22, 0.62, dot(normalize(facing), sun.xyz) + _Tone.x);
  vec4 picture = texture(_MainTex, uv);
  vec3 color = mix(shade, lit, light) * picture.rgb;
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

// Seven steps of a bell curve along _Offsets, then: brighter than _Threshold only, times _Gain, inside the
// part of the picture that _Range names (centre, half of the sharp height, width of the edge).
const Look& Blur() {
  static const Look look(
      "Blur", {}, {}, {"_MainTex"},
      {{"_Offsets", {}}, {"_Threshold", {}}, {"_Gain", {1, 1, 0, 0}}, {"_Range", {0, -1, 1, 0}}},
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
  float inside = smoothstep(_Range.y, _Range.y + _Range.z, abs(uv.y - _Range.x));
  result = vec4(max(sum.rgb - _Threshold.x, 0.0) * _Gain.x, sum.a * _Gain.y) * inside;
}
#endif
)");
  return look;
}

}  // namespace render
