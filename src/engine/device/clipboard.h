#pragma once

namespace device {

class IClipboard {
 public:
  virtual ~IClipboard() = default;
  virtual void SetText(const std::string& text) = 0;
  virtual std::string Text() const = 0;
};

// Works within this program only. Input::TextCopied puts a text on the system's clipboard.
std::shared_ptr<IClipboard> MakeClipboard();

}  // namespace device
