#include "match/ecs/saved_component.h"

namespace ecs {

template <class T>
static void Transfer(json::Value& saved, bool sets, std::string_view name, T& value) {
  if (!sets) return saved.Set(name, value);
  const json::Value& member = saved.At(name);
  if constexpr (std::same_as<T, bool>)
    value = member.Bool();
  else if constexpr (std::integral<T>)
    value = member.Int();
  else if constexpr (std::floating_point<T>)
    value = static_cast<T>(member.Real());
  else
    value = member.Text();
}

void SavedFields::Field(std::string_view name, int64_t& value) { Transfer(_object, _sets, name, value); }
void SavedFields::Field(std::string_view name, float& value) { Transfer(_object, _sets, name, value); }
void SavedFields::Field(std::string_view name, double& value) { Transfer(_object, _sets, name, value); }
void SavedFields::Field(std::string_view name, bool& value) { Transfer(_object, _sets, name, value); }
void SavedFields::Field(std::string_view name, std::string& value) { Transfer(_object, _sets, name, value); }

void SavedFields::Numbers(std::string_view name, std::initializer_list<float*> values) {
  json::Value list = _sets ? _object.At(name) : json::Array();
  size_t i = 0;
  for (float* value : values)
    if (_sets)
      *value = static_cast<float>(list[i++].Real());
    else
      list.Add(*value);
  if (!_sets) _object.Set(name, list);
}

}  // namespace ecs
