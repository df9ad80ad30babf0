#pragma once

namespace foundation {

// Measures how long the steps of the program's start take, each named by class and member.
class IStartupLoadingTimeAnalytics {
 public:
  virtual ~IStartupLoadingTimeAnalytics() = default;
  virtual void RegisterLoadingEnded() = 0;
  virtual void RegisterMethodStart(const std::string& className, const std::string& memberName) = 0;
  virtual void RegisterMethodEnd(const std::string& className, const std::string& memberName) = 0;
  virtual void ResumeMeasureTime() = 0;
  virtual void StopMeasureTime() = 0;
};

class NullStartupLoadingTimeAnalytics final : public IStartupLoadingTimeAnalytics {
 public:
  void RegisterLoadingEnded() override {}
  void RegisterMethodStart(const std::string&, const std::string&) override {}
  void RegisterMethodEnd(const std::string&, const std::string&) override {}
  void ResumeMeasureTime() override {}
  void StopMeasureTime() override {}
};

}  // namespace foundation
