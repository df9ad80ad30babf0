#pragma once

namespace foundation {

class ICurrentScreenRepository {
 public:
  virtual ~ICurrentScreenRepository() = default;
  virtual const std::string& Get() const = 0;
  virtual void Set(std::string currentScreen) = 0;
  virtual void Clear() = 0;
};

// Remembers which screen the player sees.
class CurrentScreen final : public ICurrentScreenRepository {
 public:
  const std::string& Get() const override { return _currentScreen; }
  void Set(std::string currentScreen) override { _currentScreen = std::move(currentScreen); }
  void Clear() override { _currentScreen.clear(); }

 private:
  std::string _currentScreen;
};

}  // namespace foundation
