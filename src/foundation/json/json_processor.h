/*
 * Lets services turn records into JSON text and back without knowing the implementation. Templates
 * can't be virtual, so the typed ones reduce a record to a json::Value, or to a type description
 * and an address, and call virtual methods.
 */
#pragma once

#include "engine/core/fields.h"

namespace foundation {

// Reads and writes JSON text for services that don't care which library does it.
class IJsonProcessor {
 public:
  virtual ~IJsonProcessor() = default;

  virtual std::string SerializeObject(const json::Value& value) const = 0;
  virtual json::Value DeserializeObject(std::string_view json) const = 0;

  template <class T>
  std::string SerializeObject(const T& record) const {
    return SerializeObject(json::From(record));
  }
  template <class T>
  T DeserializeObject(std::string_view json) const {
    // Starts from an initialized record, as the read gets only its address.
    T result{};
    DeserializeInto(json, json::TypeOf<T>(), &result);
    return result;
  }

 private:
  virtual void DeserializeInto(std::string_view json, const json::Type& type, void* target) const = 0;
};

// Members match by their exact names.
class SimpleJsonProcessor final : public IJsonProcessor {
 public:
  using IJsonProcessor::DeserializeObject;
  using IJsonProcessor::SerializeObject;
  // Without the using declarations above, these overrides would hide the base's templates.
  std::string SerializeObject(const json::Value& value) const override;
  json::Value DeserializeObject(std::string_view json) const override;

 private:
  void DeserializeInto(std::string_view json, const json::Type& type, void* target) const override;
};

}  // namespace foundation
