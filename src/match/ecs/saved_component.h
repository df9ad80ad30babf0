#pragma once

#include "engine/core/json.h"
#include "engine/core/rect.h"
#include "match/ecs/pending_component.h"

namespace ecs {

// Goes through the fields of a component by name, to save them or to set them.
class SavedFields {
 public:
  SavedFields() : _object(json::Object()) {}
  explicit SavedFields(json::Value saved) : _object(std::move(saved)), _sets(true) {}
  const json::Value& Saved() const { return _object; }

  void Field(std::string_view name, int64_t& value);
  void Field(std::string_view name, float& value);
  void Field(std::string_view name, double& value);
  void Field(std::string_view name, bool& value);
  void Field(std::string_view name, std::string& value);
  void Field(std::string_view name, core::Vector2& v) { Numbers(name, {&v.x, &v.y}); }
  void Field(std::string_view name, core::Vector3& v) { Numbers(name, {&v.x, &v.y, &v.z}); }
  void Field(std::string_view name, core::Rect& r) { Numbers(name, {&r.x, &r.y, &r.width, &r.height}); }
  template <class T>
  requires(std::integral<T> || std::is_enum_v<T>) void Field(std::string_view name, T& value) {
    int64_t number = static_cast<int64_t>(value);
    Field(name, number);
    value = static_cast<T>(number);
  }

 private:
  void Numbers(std::string_view name, std::initializer_list<float*> values);

  json::Value _object;
  const bool _sets = false;
};

// Functions that visit and load a component's fields; null for a flag.
struct SavedComponent {
  void (*visit)(void* instance, SavedFields& fields) = nullptr;
  void (*load)(Entity& entity, uint32_t component, SavedFields& fields) = nullptr;

  bool IsFlag() const { return !visit; }
};

inline constexpr SavedComponent kSavedFlag;

template <class Component, void (*Visit)(Component&, SavedFields&)>
inline constexpr SavedComponent SavedAs = {
    [](void* instance, SavedFields& fields) { Visit(*static_cast<Component*>(instance), fields); },
    [](Entity& entity, uint32_t component, SavedFields& fields) {
      PendingComponent<Component> spare(entity, component);
      Visit(*spare, fields);
      spare.Replace();
    }};

}  // namespace ecs
