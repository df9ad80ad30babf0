#pragma once

namespace device {

class IClipboard;

// Lets the player share a text with other apps.
class IShareSheet {
 public:
  using OnResult = std::function<void(bool shared)>;  // later or at once, from any thread

  virtual ~IShareSheet() = default;
  virtual void Share(const std::string& title, const std::string& text, OnResult onResult) = 0;
};

// Returns a share sheet that puts the text on the clipboard, ready to be pasted.
std::shared_ptr<IShareSheet> MakeShareSheet(std::shared_ptr<IClipboard> clipboard);

}  // namespace device
