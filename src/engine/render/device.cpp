/*
 * Draws recorded lists with OpenGL, into textures that can then be shown in an SDL window or read
 * back. A DrawList gathers passes, draws and their bytes without a context. Submit uploads the
 * bytes to one stream buffer, then binds each pass's target and executes its draws in order.
 * Textures, shaders and geometries get their OpenGL names at first use and keep them in `_copy`,
 * tied to the life of the context. Impl remembers what is set in the context, so code that changes
 * such state must correct that record or call Forget.
 */
#include "engine/render/device.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>

#include "engine/core/enumeration.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/render/depth_texture.h"

namespace render {
namespace {

// Set at the end of Device's constructor, so it stays null if that throws.
Device* current = nullptr;

struct PixelLayout {
  GLint internal;
  GLenum format, type;
};
// Must be the same depth format as that of the buffers made in Bind, because OpenGL copies depth
// only between equal formats.
constexpr PixelLayout DepthLayout{GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT};
// Indexed by Format. The assertion below checks only the number of rows, so their order must
// follow the enumeration by hand.
constexpr PixelLayout PixelLayouts[] = {{GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE},
                                        {GL_R8, GL_RED, GL_UNSIGNED_BYTE},
                                        {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT},
                                        {GL_RGBA32F, GL_RGBA, GL_FLOAT}};
static_assert(std::size(PixelLayouts) == core::MemberCount<Format>());

struct InputLayout {
  const char* declaration;
  GLint size;
  GLenum type;
  uint32_t bytes;
};
// Indexed by Input, in the order of its members. The last row takes four bytes but reaches the
// shader as a vec4, see BindInputs.
constexpr InputLayout InputLayouts[] = {{"float", 1, GL_FLOAT, 4},
                                        {"vec2", 2, GL_FLOAT, 8},
                                        {"vec3", 3, GL_FLOAT, 12},
                                        {"vec4", 4, GL_FLOAT, 16},
                                        {"vec4", 4, GL_UNSIGNED_BYTE, 4}};
static_assert(std::size(InputLayouts) == core::MemberCount<Input>());

uint32_t Stride(const std::vector<InputField>& fields) {
  uint32_t bytes = 0;
  for (const InputField& field : fields) bytes += InputLayouts[int(field.type)].bytes;
  return bytes;
}

// The OpenGL names of one object. Freed with the object, unless the context was destroyed first.
struct Names : GpuResource {
  explicit Names(std::weak_ptr<const bool> context) : context(std::move(context)) {}
  // Names of a destroyed context belong to nobody: `lock` then returns null.
  bool Belongs(const std::shared_ptr<const bool>& to) const { return context.lock() == to; }
  std::weak_ptr<const bool> context;
};

struct TextureNames : Names {
  using Names::Names;
  ~TextureNames() override {
    // The names died with their context, and a later context may have given the same numbers to
    // other things. Names that are still 0 need no test, because OpenGL ignores them when
    // deleting.
    if (context.expired()) return;
    glDeleteTextures(1, &texture);
    const GLuint frames[] = {frame, resolved}, buffers[] = {color, depth};
    glDeleteFramebuffers(2, frames);
    glDeleteRenderbuffers(2, buffers);
  }
  GLuint texture = 0;
  GLuint frame = 0, resolved = 0;  // `frame` is drawn into; with several samples, `resolved` has the texture
  GLuint color = 0, depth = 0;
  bool stale = false;                          // `frame` has changed since it was resolved
  bool staleDepth = false;                     // `frame` has changed since its depth was copied
  const DepthTexture* depthPicture = nullptr;  // set if this texture is a DepthTexture
};

struct ShaderNames : Names {
  using Names::Names;
  ~ShaderNames() override {
    if (!context.expired()) glDeleteProgram(program);
  }
  GLuint program = 0;
};

struct GeometryNames : Names {
  using Names::Names;
  ~GeometryNames() override {
    if (context.expired()) return;
    const GLuint buffers[] = {vertices, indices};
    glDeleteBuffers(2, buffers);
  }
  GLuint vertices = 0, indices = 0;
};

GLuint Compile(GLenum stage, const std::string& name, const std::string& code) {
  const GLuint shader = glCreateShader(stage);
  const char* text = code.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (fine) return shader;
  char message[2000] = "";
  glGetShaderInfoLog(shader, sizeof message, nullptr, message);
  glDeleteShader(shader);
  throw core::InvalidOperation("shader " + name + ": " + message);
}

GLuint Link(const Shader& shader) {
  std::string samplers, inputs;
  for (auto name : shader.textures) samplers += "uniform sampler2D " + std::string(name) + ";\n";
  // Locations are counted through the vertex fields and then the instance fields. BindInputs
  // counts its slots in the same order, and the two must agree: with two vertex fields, the first
  // instance field is at location 2.
  int slot = 0;
  for (const auto* fields : {&shader.vertex, &shader.instance})
    for (const InputField& field : *fields)
      inputs += "layout(location = " + std::to_string(slot++) + ") in " +
                InputLayouts[int(field.type)].declaration + " " + std::string(field.name) + ";\n";

  const std::string head = "#version 330 core\n";
  // The same code is compiled for both stages. VARYING becomes `out` in one and `in` in the other,
  // so a single declaration connects them.
  const GLuint stages[] = {
      Compile(GL_VERTEX_SHADER, shader.name,
              head + "#define VERTEX\n#define VARYING out\n" + inputs + samplers + shader.code),
      Compile(GL_FRAGMENT_SHADER, shader.name,
              head + "#define FRAGMENT\n#define VARYING in\nout vec4 result;\n" + samplers + shader.code)};
  const GLuint program = glCreateProgram();
  for (GLuint stage : stages) glAttachShader(program, stage);
  glLinkProgram(program);
  // Only marks the stages for deletion; they are freed together with the program they are attached
  // to.
  for (GLuint stage : stages) glDeleteShader(stage);
  GLint fine = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &fine);
  if (!fine) {
    char message[2000] = "";
    glGetProgramInfoLog(program, sizeof message, nullptr, message);
    glDeleteProgram(program);
    throw core::InvalidOperation("shader " + shader.name + ": " + message);
  }

  // The place in this array is the binding point, and so the index into a draw's `constants`.
  constexpr const char* blocks[] = {"View", "Object"};
  for (GLuint i = 0; i < std::size(blocks); ++i)
    if (const GLuint index = glGetUniformBlockIndex(program, blocks[i]); index != GL_INVALID_INDEX)
      glUniformBlockBinding(program, index, i);
  // glUniform1i works on the current program, so this must come first. UseShader relies on the
  // program staying current afterwards.
  glUseProgram(program);
  // Sampler i reads texture unit i, as BindTextures fills them. A sampler that the code doesn't
  // use has location -1, which OpenGL ignores.
  for (size_t i = 0; i < shader.textures.size(); ++i)
    glUniform1i(glGetUniformLocation(program, std::string(shader.textures[i]).c_str()), GLint(i));
  return program;
}

void DrawTriangles(const Draw& draw) {
  // With geometry, `first` counts indices, but OpenGL wants bytes: index 6 is at byte 24. Without
  // it, `first` counts vertices.
  const GLenum kind = draw.strip ? GL_TRIANGLE_STRIP : GL_TRIANGLES;
  if (draw.geometry)
    glDrawElementsInstanced(kind, GLsizei(draw.count), GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(size_t(draw.first) * 4),
                            GLsizei(draw.instanceCount));
  else
    glDrawArraysInstanced(kind, GLint(draw.first), GLsizei(draw.count), GLsizei(draw.instanceCount));
}

}  // namespace

void Geometry::Set(std::vector<std::byte> vertices, std::vector<uint32_t> indices) {
  _vertices = std::move(vertices);
  _indices = std::move(indices);
  // Drops the uploaded buffers, so that BindGeometry uploads the new data at the next draw.
  _copy = nullptr;
}

void DrawList::Into(const RenderTarget& target, const Clear& clear, std::optional<std::array<int, 4>> area) {
  // A pass holds only its first draw and ends where the next one starts. The target is kept as a
  // pointer and must live until the list is submitted.
  _passes.push_back({&target, clear, area, _draws.size()});
}

Slice DrawList::Grow(size_t size, size_t alignment) {
  // Rounds up to the next multiple: after 20 bytes, an alignment of 16 gives offset 32. The result
  // is an offset, not a pointer, because the bytes move when the vector grows.
  const size_t offset = (_data.size() + alignment - 1) / alignment * alignment;
  _data.resize(offset + size);
  return {uint32_t(offset), uint32_t(size)};
}

Slice DrawList::Append(std::span<const std::byte> data, size_t alignment) {
  const Slice slice = Grow(data.size(), alignment);
  // memcpy must not get a null pointer, even for no bytes, and an empty span may hold one.
  if (!data.empty()) std::memcpy(_data.data() + slice.offset, data.data(), data.size());
  return slice;
}

void DrawList::Reset() {
  _passes.clear();
  _draws.clear();
  _data.clear();
}

struct Device::Impl {
  SDL_GLContext context = nullptr;
  std::shared_ptr<const bool> life = std::make_shared<const bool>();  // expires with the context
  GLuint stream = 0, inputs = 0;
  Texture white{1, 1};

  // What is already set in the context, so that equal draws in a row cost little.
  const RenderTarget* target = nullptr;
  GLuint program = 0;
  std::optional<Blend> blend;
  std::optional<Depth> depth;
  std::optional<Cull> cull;
  bool scissor = false;
  std::array<GLuint, 4> textures{};
  uint32_t inputCount = 0;
  std::array<bool, 3> hasConstants{};  // bound by the last draw

  // Makes the next draw set these states again. `inputCount` and `hasConstants` must not be
  // cleared here, since they tell which arrays and blocks are still to be switched off in the
  // context.
  void Forget() {
    target = nullptr;
    program = 0;
    blend.reset();
    depth.reset();
    cull.reset();
    textures = {};
  }

  template <class T>
  T& NamesOf(std::shared_ptr<GpuResource>& object, bool& fresh) {
    // The cast is unchecked, so one `_copy` must always be used with the same T.
    auto* names = static_cast<T*>(object.get());
    fresh = !names || !names->Belongs(life);
    // Also taken for names from an earlier context, so that objects which outlive a Device are
    // uploaded again to the next one.
    if (fresh) {
      auto made = std::make_shared<T>(life);
      names = made.get();
      object = std::move(made);
    }
    return *names;
  }

  // Compiles the shader at its first use.
  void UseShader(const Shader& shader) {
    bool fresh;
    auto& names = NamesOf<ShaderNames>(shader._copy, fresh);
    if (fresh)
      names.program = program = Link(shader);  // which also makes it the current program
    else if (program != names.program)
      glUseProgram(program = names.program);
  }

  void SetState(const Draw& draw) {
    if (blend != draw.blend) {
      (draw.blend == Blend::None ? glDisable : glEnable)(GL_BLEND);
      // Colours are expected premultiplied by their alpha, so the source is added as it is.
      glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
      blend = draw.blend;
    }
    if (depth != draw.depth) {
      (draw.depth == Depth::Off ? glDisable : glEnable)(GL_DEPTH_TEST);
      // Writing without a comparison still needs the depth test to be on, because OpenGL writes no
      // depth while it is off. Hence GL_ALWAYS.
      glDepthFunc(draw.depth == Depth::Write ? GL_ALWAYS : GL_LEQUAL);
      glDepthMask(draw.depth == Depth::TestAndWrite || draw.depth == Depth::Write);
      depth = draw.depth;
    }
    if (cull != draw.cull) {
      (draw.cull == Cull::None ? glDisable : glEnable)(GL_CULL_FACE);
      glCullFace(draw.cull == Cull::Front ? GL_FRONT : GL_BACK);
      cull = draw.cull;
    }
    // Skipped only if neither this draw nor the state before has a scissor. The rectangle isn't
    // remembered, so it is sent each time. A draw without one also switches off the scissor that
    // Submit set for the pass; the viewport remains.
    if (draw.scissor || scissor) {
      (draw.scissor ? glEnable : glDisable)(GL_SCISSOR_TEST);
      if (const auto& s = draw.scissor) glScissor((*s)[0], (*s)[1], (*s)[2], (*s)[3]);
      scissor = draw.scissor.has_value();
    }
  }

  // Unused blocks are unbound: drivers copy whatever is bound, and the stream may have moved since.
  void BindConstants(const Draw& draw) {
    for (GLuint i = 0; i < draw.constants.size(); ++i) {
      const Slice& slice = draw.constants[i];
      if (slice.size)
        glBindBufferRange(GL_UNIFORM_BUFFER, i, stream, slice.offset, slice.size);
      else if (hasConstants[i])
        glBindBufferBase(GL_UNIFORM_BUFFER, i, 0);
      hasConstants[i] = slice.size > 0;
    }
  }

  // Uploads the geometry at its first use. Returns the buffer from which the draw takes its vertices.
  GLuint BindGeometry(const Draw& draw) {
    // Without geometry the vertices were appended to the draw list, and Submit has put them into
    // the stream.
    if (!draw.geometry) return stream;
    bool fresh;
    auto& names = NamesOf<GeometryNames>(draw.geometry->_copy, fresh);
    if (fresh) {
      glGenBuffers(1, &names.vertices);
      glGenBuffers(1, &names.indices);
      const auto fill = [](GLenum kind, GLuint buffer, const auto& data) {
        glBindBuffer(kind, buffer);
        glBufferData(kind, GLsizeiptr(data.size() * sizeof data[0]), data.data(), GL_STATIC_DRAW);
      };
      fill(GL_ARRAY_BUFFER, names.vertices, draw.geometry->_vertices);
      fill(GL_ELEMENT_ARRAY_BUFFER, names.indices, draw.geometry->_indices);
    }
    // This binding is a part of the vertex array object, of which there is just one. So it has to
    // be set again for each draw with geometry.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, names.indices);
    // A draw may bring its own vertices and take only the indices from the geometry.
    return draw.vertices.size ? stream : names.vertices;
  }

  // Says where the shader finds its inputs: first those of each vertex, then those of each instance.
  void BindInputs(const Draw& draw, GLuint vertices) {
    GLuint slot = 0;
    const auto point = [&](const std::vector<InputField>& fields, GLuint buffer, size_t offset,
                           GLuint divisor) {
      if (fields.empty()) return;
      const GLsizei stride = GLsizei(Stride(fields));
      glBindBuffer(GL_ARRAY_BUFFER, buffer);
      for (const InputField& field : fields) {
        const auto& layout = InputLayouts[int(field.type)];
        const auto* place = reinterpret_cast<const void*>(offset);
        // The fields lie interleaved: a vec3 and a vec2 have a stride of 20, with the second at
        // offset 12. Colour bytes are normalized, so 255 arrives as 1.
        glVertexAttribPointer(slot, layout.size, layout.type, field.type == Input::Color, stride, place);
        // Set for vertex fields, too, because the slot may have served an instance field in the
        // draw before.
        glVertexAttribDivisor(slot, divisor);
        offset += layout.bytes;
        ++slot;
      }
    };
    point(draw.shader->vertex, vertices, draw.vertices.offset, 0);
    point(draw.shader->instance, stream, draw.instances.offset, 1);
    // Only the difference to the last draw is switched: going from 5 inputs to 3 disables slots 4
    // and 3.
    for (; inputCount < slot; ++inputCount) glEnableVertexAttribArray(inputCount);
    for (; inputCount > slot; --inputCount) glDisableVertexAttribArray(inputCount - 1);
  }
};

Device* Device::Current() { return current; }

Device::Device(const Options& options) {
  if (current) throw core::InvalidOperation("there is a graphics context already");
  if (!options.onScreen) {
    // Hints take effect only if they are set before the video system starts.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // without event handling, Ctrl-C must end the program
  }
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
    throw core::InvalidOperation(std::string("no video: ") + SDL_GetError());
  // Without a display, SDL silently draws off screen. This is refused unless the environment asks for it.
  const bool isSeen = options.onScreen && std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
  if (options.onScreen && !isSeen && !std::getenv(SDL_HINT_VIDEODRIVER))
    throw core::InvalidOperation("there is no display");
  const auto fail = [&](const std::string& what) {
    // Read first, because destroying the window could replace the message. The window is destroyed
    // here since a constructor that throws runs no destructor.
    const std::string why = SDL_GetError();
    if (_window) SDL_DestroyWindow(_window);
    throw core::InvalidOperation(what + ": " + why);
  };
  // Loaded once and kept until the program ends: drivers don't free all they hold when they are unloaded.
  static const bool loaded = SDL_GL_LoadLibrary(nullptr) == 0;
  if (!loaded) fail("no OpenGL");
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  const uint32_t flags =
      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | (options.onScreen ? 0 : SDL_WINDOW_HIDDEN);
  int width = options.width, height = options.height;
  SDL_Rect screen;
  if (isSeen && SDL_GetDisplayUsableBounds(0, &screen) == 0) {
    const int most = screen.h * 9 / 10;  // leaves room for the title bar
    // Keeps the proportions: on a screen with 1000 usable rows, 1600 x 1200 becomes 1200 x 900.
    // The exchange returns the old height for the division.
    if (height > most) width = width * most / std::exchange(height, most);
  }
  _window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                             height, flags);
  if (!_window) fail("no window");
  _impl = std::make_unique<Impl>();
  _impl->context = SDL_GL_CreateContext(_window);
  if (!_impl->context) fail("no OpenGL 3.3");

  const auto text = [](GLenum name) { return reinterpret_cast<const char*>(glGetString(name)); };
  _card = {text(GL_RENDERER), text(GL_VENDOR), text(GL_VERSION)};
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &_card.maxTextureSize);
  glGetIntegerv(GL_MAX_CUBE_MAP_TEXTURE_SIZE, &_card.maxCubemapSize);
  if (epoxy_has_gl_extension("GL_NVX_gpu_memory_info")) {  // in kilobytes; other makers' drivers have it, too
    glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, &_card.memoryMegabytes);
    _card.memoryMegabytes /= 1024;
  }
  _software =
      _card.name.find("llvmpipe") != std::string::npos || _card.name.find("softpipe") != std::string::npos;
  logging::Information("Graphics: {renderer}", {_card.name});

  glGenBuffers(1, &_impl->stream);
  glGenVertexArrays(1, &_impl->inputs);
  // The core profile draws nothing without a vertex array object. This one stays bound for good.
  glBindVertexArray(_impl->inputs);
  glFrontFace(GL_CW);  // the winding of left-handed meshes
  // Rows are stored without padding. With the default of 4, OpenGL would take 8 bytes for each
  // 5-byte row of a one-channel texture.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  // Used in place of the textures that a draw leaves null, so that a shader which multiplies by
  // them changes nothing.
  std::ranges::fill(_impl->white.Bytes(), std::byte{255});
  current = this;
}

Device::~Device() {
  current = nullptr;
  // Must come before the members are destroyed: `white` still has names, and its destructor would
  // otherwise call OpenGL without a context.
  _impl->life = nullptr;
  SDL_GL_DeleteContext(_impl->context);
  SDL_DestroyWindow(_window);
}

std::array<int, 2> Device::WindowSize() const {
  std::array<int, 2> size{};
  // In pixels, which on dense displays can be more than the window's size in screen units.
  SDL_GL_GetDrawableSize(_window, &size[0], &size[1]);
  return size;
}

// Returns the texture's name in the context, after uploading its changed pixels.
uint32_t Device::Prepare(const Texture& texture) {
  bool changed = texture._firstChanged < texture._endChanged;
  // Has to be found out before NamesOf fills `_copy`. An old copy means that the texture moves to
  // a new context, where the rows changed last aren't enough.
  const bool takesAll = texture._copy || !changed;
  bool fresh;
  auto& names = _impl->NamesOf<TextureNames>(texture._copy, fresh);
  auto& changeable = const_cast<Texture&>(texture);
  // Looked up once and kept, to spare later draws the dynamic cast. Depth textures use
  // DepthLayout, whatever format their base class was given.
  if (fresh) names.depthPicture = dynamic_cast<const DepthTexture*>(&texture);
  const auto& layout = names.depthPicture ? DepthLayout : PixelLayouts[int(texture._format)];
  if (fresh) {
    glGenTextures(1, &names.texture);
    glBindTexture(GL_TEXTURE_2D, names.texture);
    // The first copy takes the rows that have changed: most of an atlas's new page is still empty.
    glTexImage2D(GL_TEXTURE_2D, 0, layout.internal, texture._width, texture._height, 0, layout.format,
                 layout.type, takesAll ? texture._pixels.get() : nullptr);
    // If the whole texture was just uploaded, the changed rows needn't go again.
    changed &= !takesAll;
    const GLint filter = texture.filter == Filter::Point ? GL_NEAREST : GL_LINEAR;
    const GLint wrap = texture.wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    texture.filter == Filter::Smooth ? GL_LINEAR_MIPMAP_LINEAR : filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
  }
  if (changed) {
    glBindTexture(GL_TEXTURE_2D, names.texture);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, texture._firstChanged, texture._width,
                    texture._endChanged - texture._firstChanged, layout.format, layout.type,
                    changeable.Row(texture._firstChanged).data());
  }
  if (fresh || changed) {
    if (texture.filter == Filter::Smooth) glGenerateMipmap(GL_TEXTURE_2D);
    // The calls above have bound this texture to the active unit, so the record of the bound ones
    // no longer holds.
    _impl->textures = {};
  }
  changeable._firstChanged = changeable._endChanged = 0;

  const auto copy = [&](GLuint from, GLuint to, GLbitfield what) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    // The scissor would cut the copy. The record is corrected with it, and SetState switches the
    // scissor on again for a draw that needs one.
    glDisable(GL_SCISSOR_TEST);
    _impl->scissor = false;
    glBlitFramebuffer(0, 0, texture._width, texture._height, 0, 0, texture._width, texture._height, what,
                      GL_NEAREST);
    // A copy may happen in the middle of a pass, when a draw reads another target. The draw must
    // then still go into the pass's own target.
    if (_impl->target)
      glBindFramebuffer(GL_FRAMEBUFFER, static_cast<TextureNames&>(*_impl->target->_copy).frame);
  };
  // Several samples are averaged into the texture only when somebody reads it, and once for many
  // reads: the flag stays off until Bind sets it again.
  if (std::exchange(names.stale, false)) copy(names.frame, names.resolved, GL_COLOR_BUFFER_BIT);
  const RenderTarget* deep = names.depthPicture ? names.depthPicture->_of.Get() : nullptr;
  if (deep && deep->_copy) {
    auto& drawn = static_cast<TextureNames&>(*deep->_copy);
    if (fresh) {
      glGenFramebuffers(1, &names.frame);
      glBindFramebuffer(GL_FRAMEBUFFER, names.frame);
      glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, names.texture, 0);
      // This framebuffer has no colour, and in OpenGL 3.3 it would be incomplete if it named a
      // colour buffer to draw or read.
      glDrawBuffer(GL_NONE);
      glReadBuffer(GL_NONE);
    }
    // The exchange stands first so that the flag is also cleared when the texture is fresh.
    if (std::exchange(drawn.staleDepth, false) || fresh) copy(drawn.frame, names.frame, GL_DEPTH_BUFFER_BIT);
  }
  return names.texture;
}

void Device::Bind(const RenderTarget& target) {
  // Before `target` is recorded below, because a copy made in here rebinds the target recorded
  // until then. It also fills `_copy`, which the next line reads.
  const GLuint texture = Prepare(target);
  auto& names = static_cast<TextureNames&>(*target._copy);
  if (!names.frame) {
    const auto attachTexture = [&](GLuint& frame) {
      glGenFramebuffers(1, &frame);
      glBindFramebuffer(GL_FRAMEBUFFER, frame);
      glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    };
    const auto attachBuffer = [&](GLuint& buffer, GLenum format, GLenum place) {
      glGenRenderbuffers(1, &buffer);
      glBindRenderbuffer(GL_RENDERBUFFER, buffer);
      // 0 asks for a buffer without multisampling.
      const int samples = target._samples > 1 ? target._samples : 0;
      glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, target._width, target._height);
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    // A texture made with glTexImage2D has one sample for each pixel. So with several samples,
    // drawing goes into a renderbuffer, and the texture gets a framebuffer of its own to be
    // resolved into.
    if (target._samples > 1) {
      attachTexture(names.resolved);
      glGenFramebuffers(1, &names.frame);
      // attachBuffer works on the bound framebuffer. So `frame` must be bound after `resolved` was
      // set up, or colour and depth would go to the wrong one.
      glBindFramebuffer(GL_FRAMEBUFFER, names.frame);
      attachBuffer(names.color, PixelLayouts[int(target._format)].internal, GL_COLOR_ATTACHMENT0);
    } else {
      attachTexture(names.frame);
    }
    if (target._depth) attachBuffer(names.depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
      throw core::InvalidOperation("this graphics context can't draw into " + target.name);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, names.frame);
  // Set when the target is bound, not when it is drawn, so a pass that only clears counts, too.
  names.stale = target._samples > 1;
  names.staleDepth = true;
  _impl->target = &target;
}

void Device::Submit(const DrawList& list) {
  _impl->Forget();
  glBindBuffer(GL_ARRAY_BUFFER, _impl->stream);
  // Everything is uploaded before the first draw, so the offsets of the slices hold in the buffer
  // without change.
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list._data.size()), list._data.data(), GL_STREAM_DRAW);
  for (size_t i = 0; i < list._passes.size(); ++i) {
    const auto& pass = list._passes[i];
    Bind(*pass.target);
    const auto [x, y, width, height] =
        pass.area.value_or(std::array{0, 0, pass.target->Width(), pass.target->Height()});
    glViewport(x, y, width, height);
    _impl->scissor = pass.area.has_value();  // limits glClear, too
    (_impl->scissor ? glEnable : glDisable)(GL_SCISSOR_TEST);
    glScissor(x, y, width, height);
    if (const auto& color = pass.clear.color)
      glClearColor((*color)[0], (*color)[1], (*color)[2], (*color)[3]);
    if (pass.clear.depth) {
      // glClear obeys the depth mask, which an earlier draw may have turned off. The remembered
      // depth state no longer fits then, so the next draw has to set it.
      glDepthMask(GL_TRUE);
      _impl->depth.reset();
    }
    if (pass.clear.color || pass.clear.depth)
      glClear((pass.clear.color ? GL_COLOR_BUFFER_BIT : 0) | (pass.clear.depth ? GL_DEPTH_BUFFER_BIT : 0));
    // With passes that start at draws 0 and 3 and five draws in all, the first pass executes 0 to
    // 2 and the second 3 and 4.
    const size_t end = i + 1 < list._passes.size() ? list._passes[i + 1].firstDraw : list._draws.size();
    for (size_t d = pass.firstDraw; d < end; ++d) Execute(list._draws[d]);
  }
  // The target may be destroyed after this, and Prepare would follow the pointer when it copies.
  _impl->target = nullptr;
}

void Device::Execute(const Draw& draw) {
  if (draw.count == 0 || draw.instanceCount == 0) return;
  _impl->UseShader(*draw.shader);
  BindTextures(draw);
  // After the textures, because preparing one may switch off the scissor.
  _impl->SetState(draw);
  _impl->BindConstants(draw);
  const uint32_t vertices = _impl->BindGeometry(draw);
  _impl->BindInputs(draw, vertices);
  // Needs the program that UseShader has set and the target of the running pass.
  CountPipeline(draw);
  DrawTriangles(draw);
}

void Device::BindTextures(const Draw& draw) {
  const size_t count = draw.shader->textures.size();
  std::array<GLuint, 4> textures{};  // all are prepared before any is bound, because preparing one binds it
  // There is room for four textures, so a shader must not name more.
  for (size_t i = 0; i < count; ++i)
    textures[i] = Prepare(draw.textures[i] ? *draw.textures[i] : _impl->white);
  for (size_t i = 0; i < count; ++i) {
    // Preparing a new or changed texture has emptied the record, and no real name is 0, so all
    // units are then bound anew.
    if (_impl->textures[i] == textures[i]) continue;
    glActiveTexture(GL_TEXTURE0 + GLenum(i));
    glBindTexture(GL_TEXTURE_2D, textures[i]);
    // Back to unit 0, so that uploads in Prepare bind their texture at the same unit each time.
    glActiveTexture(GL_TEXTURE0);
    _impl->textures[i] = textures[i];
  }
}

void Device::CountPipeline(const Draw& draw) {
  const RenderTarget& target = *_impl->target;
  // Packs the combination into one number: program 3, blend 1, depth 2, format 0 and 4 samples
  // give 0x301020004. The last four parts have 8 bits each and must stay below 256.
  _pipelines.insert(uint64_t(_impl->program) << 32 | uint64_t(draw.blend) << 24 | uint64_t(draw.depth) << 16 |
                    uint64_t(target._format) << 8 | uint64_t(target._samples));
}

void Device::Read(RenderTarget& target) {
  _impl->Forget();
  // Makes the framebuffers if nothing was drawn yet, and marks several samples as stale, so that
  // Prepare resolves them right after.
  Bind(target);
  Prepare(target);
  auto& names = static_cast<TextureNames&>(*target._copy);
  // glReadPixels can't read a framebuffer with several samples. `resolved` is 0 if there is just
  // one, and `frame` then has the texture itself.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, names.resolved ? names.resolved : names.frame);
  const auto& layout = PixelLayouts[int(target._format)];
  glReadPixels(0, 0, target._width, target._height, layout.format, layout.type, target.Bytes().data());
  _impl->target = nullptr;
}

void Device::Present(const RenderTarget& picture) {
  _impl->Forget();
  Prepare(picture);
  auto& names = static_cast<TextureNames&>(*picture._copy);
  if (!names.frame) return;  // nothing was ever drawn
  glBindFramebuffer(GL_READ_FRAMEBUFFER, names.resolved ? names.resolved : names.frame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  // The record of the scissor isn't corrected here, which is enough because Submit sets it at the
  // start of each pass.
  glDisable(GL_SCISSOR_TEST);
  const auto [width, height] = WindowSize();
  // Stretches the picture over the whole window if their sizes differ. OpenGL allows no scaling
  // from several samples, so the source has to be the resolved picture.
  glBlitFramebuffer(0, 0, picture._width, picture._height, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                    GL_LINEAR);
  SDL_GL_SwapWindow(_window);
}

}  // namespace render
