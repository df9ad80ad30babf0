#pragma once

#include "foundation/json/json_processor.h"

namespace foundation {

// A JSON object that is being put together.
class IJsonObject {
 public:
  virtual ~IJsonObject() = default;
  virtual void Add(std::string_view key, json::Value value) = 0;  // core::DuplicateKey when the key is known
  virtual bool TryGetValue(std::string_view key, json::Value& value) const = 0;
  virtual bool ContainsKey(std::string_view key) const = 0;
  virtual bool Remove(std::string_view key) = 0;
  virtual json::Value Get(std::string_view key) const = 0;  // core::OutOfRange when absent
  virtual void Set(std::string_view key, json::Value value) = 0;
  virtual json::Value GetAt(int32_t index) const = 0;
  virtual std::vector<std::string> Keys() const = 0;
  virtual std::vector<json::Value> Values() const = 0;
};

class SimpleJsonObject final : public IJsonObject {
 public:
  void Add(std::string_view key, json::Value value) override;
  bool TryGetValue(std::string_view key, json::Value& value) const override;
  bool ContainsKey(std::string_view key) const override { return jsonObject.Contains(key); }
  bool Remove(std::string_view key) override { return jsonObject.Remove(key); }
  json::Value Get(std::string_view key) const override { return jsonObject.At(key); }
  void Set(std::string_view key, json::Value value) override { jsonObject.Set(key, std::move(value)); }
  json::Value GetAt(int32_t index) const override;
  std::vector<std::string> Keys() const override;
  std::vector<json::Value> Values() const override;

 private:
  json::Value jsonObject = json::Object();
};

class IJsonArray {
 public:
  virtual ~IJsonArray() = default;
};

class SimpleJsonArray final : public json::Value, public IJsonArray {
 public:
  SimpleJsonArray() : Value(json::Array()) {}
};

// Every composition root owns one, and hands its processor to the services that read server answers.
class JsonDirector {
 public:
  std::shared_ptr<IJsonProcessor> GetJsonProcessor();
  std::shared_ptr<IJsonObject> NewIJsonObject() const { return std::make_shared<SimpleJsonObject>(); }
  std::shared_ptr<IJsonArray> NewIJsonArray() const { return std::make_shared<SimpleJsonArray>(); }

 private:
  std::shared_ptr<IJsonProcessor> jsonProcessor;
};

}  // namespace foundation
