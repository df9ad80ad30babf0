/*
 * Holds the text in the object's own memory, so each clipboard made here has a separate text,
 * empty at first.
 */
#include "engine/device/clipboard.h"

namespace device {

namespace {

class Clipboard final : public IClipboard {
 public:
  void SetText(const std::string& text) override { _text = text; }
  std::string Text() const override { return _text; }

 private:
  std::string _text;
};

}  // namespace

std::shared_ptr<IClipboard> MakeClipboard() { return std::make_shared<Clipboard>(); }

}  // namespace device
