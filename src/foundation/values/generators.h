#pragma once

#include "engine/core/date_time.h"

// Time, chance and identifiers behind interfaces, so that tests can choose them.
namespace foundation {

class IDateGenerator {
 public:
  virtual ~IDateGenerator() = default;
  virtual core::DateTime Now() const = 0;  // UTC
  virtual int64_t NowUnixTimeInSeconds() const = 0;
};

class IRandomGenerator {
 public:
  virtual ~IRandomGenerator() = default;
  virtual double GenerateRandom() const = 0;  // in [0, 1)
};

class IIdGenerator {
 public:
  virtual ~IIdGenerator() = default;
  virtual std::string GenerateId() const = 0;
};

class DateGenerator final : public IDateGenerator {
 public:
  core::DateTime Now() const override { return core::DateTime::Now(); }
  int64_t NowUnixTimeInSeconds() const override { return Now().UnixSeconds(); }
};

class RandomGenerator final : public IRandomGenerator {
 public:
  double GenerateRandom() const override;
};

// 36 characters in lower case.
class GuidGenerator final : public IIdGenerator {
 public:
  std::string GenerateId() const override;
};

}  // namespace foundation
