#pragma once

namespace device {

class IClipboard {
 public:
  virtual ~IClipboard() = default;
  virtual void SetText(const std::string& text) = 0;
  virtual std::string Text() const = 0;
};

std::shared_ptr<IClipboard> MakeClipboard();  // only for this program; Input::TextCopied is for the system's

}  // namespace device
