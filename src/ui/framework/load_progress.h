#pragma once

#include "engine/core/ordered_map.h"

namespace ui {

// How far something has been loaded, from 0 to 1, under a name.
class ILoadProgress {
 public:
  virtual ~ILoadProgress() = default;
  virtual const std::string& LoadName() const = 0;
  virtual float LoadProgress() const = 0;
};

class LoadProgressCallback : public ILoadProgress {
 public:
  LoadProgressCallback(std::string name, std::function<float()> getLoadProgress)
      : _loadName(std::move(name)), _getLoadProgress(std::move(getLoadProgress)) {}
  const std::string& LoadName() const override { return _loadName; }
  float LoadProgress() const override { return _getLoadProgress(); }

 private:
  const std::string _loadName;
  const std::function<float()> _getLoadProgress;
};

class ZeroLoadProgress : public LoadProgressCallback {
 public:
  explicit ZeroLoadProgress(std::string name) : LoadProgressCallback(std::move(name), [] { return 0.f; }) {}
};
class CompletedLoadProgress : public LoadProgressCallback {
 public:
  explicit CompletedLoadProgress(std::string name)
      : LoadProgressCallback(std::move(name), [] { return 1.f; }) {}
};

// The weighted mean of several loads. Without any, loading counts as done.
class LoadProgressMap : public ILoadProgress {
 public:
  explicit LoadProgressMap(std::string name = "LoadProgressMap") : _loadName(std::move(name)) {}

  void AddLoadProgress(std::shared_ptr<ILoadProgress> progress, int32_t weight);  // the name must be new
  void ReplaceLoadProgress(std::shared_ptr<ILoadProgress> progress);  // keeps the weight of its name, or 1
  const std::string& LoadName() const override { return _loadName; }
  float LoadProgress() const override;

 private:
  struct WeightedLoadProgress {
    int32_t Weight;
    std::shared_ptr<ILoadProgress> LoadProgress;
  };
  const std::string _loadName;
  core::OrderedMap<std::string, WeightedLoadProgress> _loadings;
};

// Starts above 0 and stays below 1, so that a bar always seems to move.
class SmoothProgress : public ILoadProgress {
 public:
  SmoothProgress(std::string loadName, float minCurrentProgress, float maxAuxProgress);
  std::shared_ptr<ILoadProgress> Progress;
  const std::string& LoadName() const override { return _loadName; }
  float LoadProgress() const override;

 private:
  const std::string _loadName;
  const float _minCurrentProgress, _maxAuxProgress;
};

}  // namespace ui
