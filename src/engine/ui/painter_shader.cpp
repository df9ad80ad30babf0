/*
 * Describes the two GPU programs that draw the widgets, as source text plus the layout of their
 * inputs. An instance is one shape with four corners: the vertex stage picks a corner by
 * gl_VertexID, and the quad program's fragment stage turns a distance to the shape's edge into
 * coverage, which clips, masks and dissolving reduce further. The paint is multiplied by that
 * coverage, alpha included, so colours are premultiplied. The area program skips all this and
 * passes its colours straight through. Make joins the quad source to its inputs, and the two
 * accessors keep the finished descriptions in static storage.
 */
#include "engine/ui/painter_shader.h"

namespace ui {
namespace {

// "at" is the position in a shape, from its middle and in its own units. All widths are in these units, too.
constexpr std::string_view Code = R"(
layout(std140) uniform View { vec4 toClip; };
VARYING vec2 at;
VARYING vec2 uv;
VARYING vec4 color;
VARYING vec4 inside;
flat VARYING vec4 shape;
flat VARYING vec4 corners;
flat VARYING vec4 kind;
flat VARYING vec4 edge;
#ifdef MASKED
VARYING vec2 world;
layout(std140) uniform Object { vec4 maskRow[4]; vec4 maskShape[2]; vec4 maskCorners[2]; vec4 maskPart[2]; vec4 maskKind[2]; };
#endif

float Distance(vec2 p, vec2 halfSize, vec4 radii) {
  vec2 pair = p.x < 0 ? radii.xz : radii.yw;
  float radius = p.y > 0 ? pair.x : pair.y;
  vec2 q = abs(p) - halfSize + radius;
  return min(max(q.x, q.y), 0) + length(max(q, 0)) - radius;
}
float Cover(float depth, float width) {
  return clamp(depth / width + 0.5, 0, 1);
}
float Grain(vec2 cell) {
  return fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453);
}

#ifdef VERTEX
void main() {
  vec2 place;
  if (gl_VertexID == 0) { place = place01.xy; at = at01.xy; color = color0; }
  else if (gl_VertexID == 1) { place = place01.zw; at = at01.zw; color = color1; }
  else if (gl_VertexID == 2) { place = place23.xy; at = at23.xy; color = color2; }
  else { place = place23.zw; at = at23.zw; color = color3; }
  uv = part.xy + (at / max(box.xy, vec2(1e-6)) * 0.5 + 0.5) * part.zw;
  inside = vec4((place - clip.xy) / extra.xy, (clip.zw - place) / extra.xy);
  shape = box;
  corners = radii;
  kind = how;
  edge = vec4(line.rgb, line.a);
#ifdef MASKED
  world = place;
#endif
  gl_Position = vec4(place * toClip.xy + toClip.zw, 0, 1);
}
#else
void main() {
  vec4 texel = texture(picture, uv);
  vec4 paint = color;
  float depth;
  if (kind.x > 1.5) {
    depth = (texel.a - 0.5) * kind.z + kind.y;
  } else {
    depth = -Distance(at, shape.xy, corners);
    if (kind.x > 0.5) paint *= texel;
    if (kind.x < -0.5) paint = mix(paint, edge, min(length(uv), 1));
    if (kind.y > 0) {
      float line = 1 - Cover(depth - kind.y, shape.z);
      paint = mix(paint, edge + paint * (1 - edge.a), line);
    }
  }
  float cover = Cover(depth, shape.w);
  if (shape.w > shape.z * 1.5) cover = cover * cover * (3 - 2 * cover);
  vec2 sides = min(inside.xy, inside.zw);
  cover *= clamp(min(sides.x, sides.y), 0, 1);
#ifdef MASKED
  for (int i = 0; i < 2; ++i) {
    vec4 p = vec4(world, 0, 1);
    vec2 m = vec2(dot(maskRow[i * 2], p), dot(maskRow[i * 2 + 1], p));
    float seen = Cover(-Distance(m, maskShape[i].xy, maskCorners[i]), maskShape[i].z);
    vec2 t = maskPart[i].xy + (m / maskShape[i].xy * 0.5 + 0.5) * maskPart[i].zw;
    float alpha = i == 0 ? texture(mask0, t).a : texture(mask1, t).a;
    seen *= mix(1, alpha, maskKind[i].x);
    cover *= mix(seen, 1 - seen, maskKind[i].y);
  }
#endif
  if (kind.w < 0) {
    vec2 place = (at / shape.xy * 0.5 + 0.5) * 9, cell = floor(place), way = smoothstep(0, 1, place - cell);
    float order = mix(mix(Grain(cell), Grain(cell + vec2(1, 0)), way.x),
                      mix(Grain(cell + vec2(0, 1)), Grain(cell + vec2(1, 1)), way.x), way.y);
    cover *= smoothstep(-0.1, 0, order * 0.9 + kind.w);
  } else {
    paint.rgb = mix(paint.rgb, vec3(dot(paint.rgb, vec3(0.3, 0.59, 0.11))), kind.w);
  }
  result = paint * cover;
}
#endif
)";

// Corners are numbered as in Code: 0 and 1 in place01, 2 and 3 in place23. Nothing here clips,
// masks, greys or softens an edge, so colours must arrive final, and a shape that needs any of
// those has to use the quad program.
constexpr std::string_view AreaCode = R"(
layout(std140) uniform View { vec4 toClip; };
VARYING vec4 color;
#ifdef VERTEX
void main() {
  vec2 place = gl_VertexID < 2 ? (gl_VertexID == 0 ? place01.xy : place01.zw)
                               : (gl_VertexID == 2 ? place23.xy : place23.zw);
  color = gl_VertexID < 2 ? (gl_VertexID == 0 ? color0 : color1) : (gl_VertexID == 2 ? color2 : color3);
  gl_Position = vec4(place * toClip.xy + toClip.zw, 0, 1);
}
#else
void main() { result = color; }
#endif
)";

// The flag changes the texture list and the MASKED define together, since the masked branch of
// Code samples mask0 and mask1. The input names are the identifiers that Code reads, so a renamed
// one has to change in both places.
render::Shader Make(bool masked) {
  using enum render::Input;
  // The fragment stage samples the picture before it looks at the shape's kind, so even plain
  // shapes need this entry.
  std::vector<std::string_view> textures{"picture"};
  // The shader's loop runs over both masks regardless, so a slot without a mask needs values that
  // leave the coverage at 1.
  if (masked) textures.insert(textures.end(), {"mask0", "mask1"});
  // Code divides by the edge width in box and by extra, so both must be above 0. For letters, a
  // field of 8 puts a texel alpha of 0.75 at (0.75 - 0.5) * 8 = 2 units inside the edge. When
  // how.w is -0.5, noise below about 0.44 has vanished and noise above about 0.56 is whole; at -1
  // everything is gone.
  return {masked ? "masked quads" : "quads",
          {},
          {{Float4, "place01"},
           {Float4, "place23"},
           {Float4, "at01"},
           {Float4, "at23"},
           {Color, "color0"},
           {Color, "color1"},
           {Color, "color2"},
           {Color, "color3"},
           {Float4, "box"},  // half its size, a pixel, the edge's width
           {Float4, "radii"},
           {Float4, "part"},
           {Float4, "how"},  // Shape's kind, line and field; how grey the colours are, or below 0 how far
                             // the shape has dissolved
           {Color, "line"},
           {Float4, "clip"},
           {Float2, "extra"}},
          std::move(textures),
          std::string(masked ? "#define MASKED\n" : "") + std::string(Code)};
}

}  // namespace

// The first call builds both descriptions, whichever is asked for. Later calls return the same
// objects, so callers may hold on to the reference.
const render::Shader& QuadShader(bool masked) {
  static const render::Shader plain = Make(false), withMasks = Make(true);
  return masked ? withMasks : plain;
}

const render::Shader& AreaShader() {
  using enum render::Input;
  // Without a texture list, a run of areas needs no picture. The names must match those that
  // AreaCode reads.
  static const render::Shader shader("areas", {},
                                     {{Float4, "place01"},
                                      {Float4, "place23"},
                                      {Color, "color0"},
                                      {Color, "color1"},
                                      {Color, "color2"},
                                      {Color, "color3"}},
                                     {}, std::string(AreaCode));
  return shader;
}

}  // namespace ui
