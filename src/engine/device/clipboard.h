#pragma once

namespace device {

class IClipboard {
 public:
  virtual ~IClipboard() = default;
  virtual void SetText(const std::string& text) = 0;
  virtual std::string Text() const = 0;
};

std::shared_ptr<IClipboard> MakeClipboard();  // of this program only; a window brings the system's

}  // namespace device
