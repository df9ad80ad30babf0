#pragma once

namespace backend {

// What a service makes when the first request needs it, so that the start doesn't wait for it. From any thread.
template <class T>
class OnFirstUse {
 public:
  explicit OnFirstUse(std::filesystem::path folder) : _folder(std::move(folder)) {}

  T& Get() {
    std::call_once(_once, [this] { _made = std::make_unique<T>(_folder); });  // anew if it throws
    return *_made;
  }

 private:
  const std::filesystem::path _folder;
  std::once_flag _once;
  std::unique_ptr<T> _made;
};

}  // namespace backend
