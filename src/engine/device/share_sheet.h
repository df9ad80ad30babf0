#pragma once

namespace device {

class IClipboard;

// Offers a text to the player's other programs.
class IShareSheet {
 public:
  using OnResult = std::function<void(bool shared)>;  // later or at once, from any thread

  virtual ~IShareSheet() = default;
  virtual void Share(const std::string& title, const std::string& text, OnResult onResult) = 0;
};

// Puts the text on the clipboard, ready to be pasted.
std::shared_ptr<IShareSheet> MakeShareSheet(std::shared_ptr<IClipboard> clipboard);

}  // namespace device
