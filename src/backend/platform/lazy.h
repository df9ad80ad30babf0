#pragma once

namespace backend {

// Something that a service makes when the first request needs it, so that startup doesn't wait for it.
// Thread-safe.
template <class T>
class Lazy {
 public:
  explicit Lazy(std::filesystem::path folder) : _folder(std::move(folder)) {}

  T& Get() {
    std::call_once(_once, [this] { _made = std::make_unique<T>(_folder); });  // tries again if it throws
    return *_made;
  }

 private:
  const std::filesystem::path _folder;
  std::once_flag _once;
  std::unique_ptr<T> _made;
};

}  // namespace backend
