#pragma once

#include "engine/render/texture.h"

struct SDL_Window;

// The thin layer over the graphics context: everything that is drawn, the world as well as the screens, is
// first recorded in a DrawList and then submitted. Recording needs no context.
//
//   DrawList list;
//   list.Into(picture, {.color = {0, 0, 0, 1}});
//   list.Add({.shader = &boxes, .count = 4, .strip = true, .instances = list.Stream(std::span(quads)),
//             .instanceCount = quads.size(), .blend = Blend::Over,
//             .constants = {list.Constants(canvasSize)}});
//   device.Submit(list);

namespace render {

enum class Input : uint8_t { Float, Float2, Float3, Float4, Color };  // Color: 4 bytes, read as 0 to 1

struct InputField {
  Input type;
  std::string_view name;
};

// One text for both stages: it is compiled once with VERTEX and once with FRAGMENT defined. Values that pass
// from one to the other are declared as "VARYING vec2 uv;". Inputs and textures are declared by the lists
// below, in the order of their slots. Constants are std140 blocks called View and Object. The shader writes
// "result". With software rendering, a shader's first draw costs some 100 ms, so there should be few shaders.
class Shader {
 public:
  Shader(std::string name, std::vector<InputField> vertex, std::vector<InputField> instance,
         std::vector<std::string_view> textures, std::string code)
      : name(std::move(name)),
        vertex(std::move(vertex)),
        instance(std::move(instance)),
        textures(std::move(textures)),
        code(std::move(code)) {}

  const std::string name;
  const std::vector<InputField> vertex, instance;
  const std::vector<std::string_view> textures;
  const std::string code;

 private:
  friend class Device;
  mutable std::shared_ptr<GpuResource> _copy;
};

// Vertices and indices that stay in the graphics context from frame to frame.
class Geometry {
 public:
  void Set(std::vector<std::byte> vertices, std::vector<uint32_t> indices);
  std::span<const std::byte> Vertices() const { return _vertices; }
  size_t IndexCount() const { return _indices.size(); }

 private:
  friend class Device;
  std::vector<std::byte> _vertices;
  std::vector<uint32_t> _indices;
  mutable std::shared_ptr<GpuResource> _copy;
};

// Colours are premultiplied: Over covers by alpha, and where alpha is 0 it adds light. So one blending does
// for both.
enum class Blend : uint8_t { None, Over };
enum class Depth : uint8_t { Off, Test, TestAndWrite, Write };
enum class Cull : uint8_t { None, Back, Front };

// A piece of the data streamed with a list.
struct Slice {
  uint32_t offset = 0, size = 0;
};

struct Draw {
  const Shader* shader = nullptr;
  const Geometry* geometry = nullptr;  // indexed triangles
  uint32_t first = 0, count = 0;       // indices, or vertices
  bool strip = false;
  Slice vertices;  // instead of the geometry's; without both, the shader has only gl_VertexID
  Slice instances;
  uint32_t instanceCount = 1;
  Blend blend = Blend::None;
  Depth depth = Depth::Off;
  Cull cull = Cull::None;
  std::array<Slice, 3> constants;               // for the blocks View and Object
  std::array<const Texture*, 4> textures{};     // null: white
  std::optional<std::array<int, 4>> scissor{};  // x, y, width, height in pixels from the lower left
};

struct Clear {
  std::optional<std::array<float, 4>> color{};
  bool depth = true;
};

// The draws of one submission. Submit it before anything that it refers to changes or is destroyed. Use a
// list again after Reset: then recording allocates nothing.
class DrawList {
 public:
  // Directs the draws that follow into a target, or only into an area of it: x, y, width, height in pixels
  // from the lower left.
  void Into(const RenderTarget& target, const Clear& clear, std::optional<std::array<int, 4>> area = {});

  template <class T>
  Slice Stream(std::span<T> data, size_t alignment = 16) {
    return Append(std::as_bytes(data), alignment);
  }
  template <class T>
  Slice Constants(const T& block) {
    return Append(std::as_bytes(std::span(&block, 1)), ConstantAlignment);
  }
  Slice Append(std::span<const std::byte> data, size_t alignment);
  // Reserves memory for the caller to fill. The pointer is valid until the next call.
  template <class T>
  std::pair<Slice, T*> Reserve(size_t count) {
    const Slice slice = Grow(count * sizeof(T), 16);
    return {slice, reinterpret_cast<T*>(_data.data() + slice.offset)};
  }
  template <class T>
  T* At(Slice slice) {
    return reinterpret_cast<T*>(_data.data() + slice.offset);
  }

  Draw& Add(const Draw& draw) { return _draws.emplace_back(draw); }
  void Reset();
  size_t DrawCount() const { return _draws.size(); }
  std::span<const Draw> Draws() const { return _draws; }

  static constexpr size_t ConstantAlignment = 256;

 private:
  friend class Device;
  struct Pass {
    const RenderTarget* target;
    Clear clear;
    std::optional<std::array<int, 4>> area;
    size_t firstDraw;
  };
  Slice Grow(size_t size, size_t alignment);
  std::vector<Pass> _passes;
  std::vector<Draw> _draws;
  std::vector<std::byte> _data;
};

// The graphics context with its window. There is at most one. Without it, programs run as usual, but nothing
// is drawn.
class Device {
 public:
  struct Options {
    std::string title;
    int width = 64, height = 64;
    bool onScreen = false;  // off screen it needs no display
  };
  explicit Device(const Options& options);  // throws core::InvalidOperation without OpenGL 3.3 or display
  ~Device();
  Device(const Device&) = delete;

  static Device* Current();
  static constexpr bool SupportsInstancing = true;  // OpenGL 3.3 does

  void Submit(const DrawList& list);
  void Read(RenderTarget& target);
  // Stretches the finished picture over the window and shows it.
  void Present(const RenderTarget& picture);

  SDL_Window* Window() const { return _window; }
  std::array<int, 2> WindowSize() const;
  bool IsSoftware() const { return _software; }

  struct Card {
    std::string name, vendor, version;
    int maxTextureSize = 0, maxCubemapSize = 0;
    int memoryMegabytes = 0;  // 0: the driver doesn't say
  };
  const Card& GetCard() const { return _card; }

  // How many different pipelines were drawn for the first time; each costs up to 100 ms in software.
  int PipelineCount() const { return int(_pipelines.size()); }

 private:
  struct Impl;
  void Bind(const RenderTarget& target);
  void Execute(const Draw& draw);
  void BindTextures(const Draw& draw);
  void CountPipeline(const Draw& draw);
  uint32_t Prepare(const Texture& texture);

  SDL_Window* _window = nullptr;
  bool _software = false;
  Card _card;
  std::unordered_set<uint64_t> _pipelines;
  std::unique_ptr<Impl> _impl;
};

}  // namespace render
