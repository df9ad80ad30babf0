#include "match/ecs/saved_component.h"

namespace ecs {

void SavedFields::Field(std::string_view name, int64_t& value) {
  _sets ? void(value = _object.At(name).Int()) : _object.Set(name, value);
}

void SavedFields::Field(std::string_view name, float& value) {
  _sets ? void(value = static_cast<float>(_object.At(name).Real())) : _object.Set(name, value);
}

void SavedFields::Field(std::string_view name, double& value) {
  _sets ? void(value = _object.At(name).Real()) : _object.Set(name, value);
}

void SavedFields::Field(std::string_view name, bool& value) {
  _sets ? void(value = _object.At(name).Bool()) : _object.Set(name, value);
}

void SavedFields::Field(std::string_view name, std::string& value) {
  _sets ? void(value = _object.At(name).Text()) : _object.Set(name, value);
}

void SavedFields::Numbers(std::string_view name, std::initializer_list<float*> values) {
  json::Value list = _sets ? _object.At(name) : json::Array();
  size_t i = 0;
  for (float* value : values) {
    _sets ? void(*value = static_cast<float>(list[i++].Real())) : list.Add(*value);
  }
  if (!_sets) _object.Set(name, list);
}

}  // namespace ecs
