#pragma once

#include "engine/core/preferences.h"

namespace foundation {

// The engine's preferences behind an interface, for services that are tested without them.
class IPreferencesProvider {
 public:
  virtual ~IPreferencesProvider() = default;
  virtual bool HasKey(std::string_view key) const = 0;
  virtual std::string GetString(std::string_view key) const = 0;  // empty when missing
  virtual void SetString(std::string_view key, std::string_view value) = 0;
  virtual void SetInt(std::string_view key, int32_t value) = 0;
  virtual int32_t GetInt(std::string_view key, int32_t defaultValue) const = 0;
  virtual void DeleteKey(std::string_view key) = 0;
  virtual void Save() = 0;
};

class PreferencesProvider final : public IPreferencesProvider {
 public:
  bool HasKey(std::string_view key) const override { return core::Preferences::Has(key); }
  std::string GetString(std::string_view key) const override { return core::Preferences::GetText(key); }
  void SetString(std::string_view key, std::string_view value) override {
    core::Preferences::SetText(key, value);
  }
  void SetInt(std::string_view key, int32_t value) override { core::Preferences::SetInt(key, value); }
  int32_t GetInt(std::string_view key, int32_t defaultValue) const override {
    return core::Preferences::GetInt(key, defaultValue);
  }
  void DeleteKey(std::string_view key) override { core::Preferences::Delete(key); }
  void Save() override { core::Preferences::Save(); }
};

}  // namespace foundation
