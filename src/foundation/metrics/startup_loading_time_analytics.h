/*
 * Defines the calls that time start-up steps, an implementation that ignores them, and a scope
 * guard that reports a step's start when built and its end when destroyed, under the same two
 * names.
 */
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

// For runs without measuring: TimedStep calls through its pointer unchecked, so it needs an object
// even then.
class NullStartupLoadingTimeAnalytics final : public IStartupLoadingTimeAnalytics {
 public:
  void RegisterLoadingEnded() override {}
  void RegisterMethodStart(const std::string&, const std::string&) override {}
  void RegisterMethodEnd(const std::string&, const std::string&) override {}
  void ResumeMeasureTime() override {}
  void StopMeasureTime() override {}
};

// Measures one step, until the end of its scope.
class TimedStep {
 public:
  TimedStep(std::shared_ptr<IStartupLoadingTimeAnalytics> timing, std::string className,
            std::string memberName)
      : _timing(std::move(timing)), _className(std::move(className)), _memberName(std::move(memberName)) {
    _timing->RegisterMethodStart(_className, _memberName);
  }
  // Runs on early returns and exceptions too, so a step that was started also gets its end.
  ~TimedStep() { _timing->RegisterMethodEnd(_className, _memberName); }
  // A copy would report the end of the same step twice.
  TimedStep(const TimedStep&) = delete;
  TimedStep& operator=(const TimedStep&) = delete;

 private:
  const std::shared_ptr<IStartupLoadingTimeAnalytics> _timing;
  const std::string _className, _memberName;
};

}  // namespace foundation
