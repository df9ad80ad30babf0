#include "engine/device/share_sheet.h"

#include "engine/device/clipboard.h"

namespace device {

namespace {

class ShareSheet final : public IShareSheet {
 public:
  explicit ShareSheet(std::shared_ptr<IClipboard> clipboard) : _clipboard(std::move(clipboard)) {}

  void Share(const std::string&, const std::string& text, OnResult onResult) override {
    _clipboard->SetText(text);
    if (onResult) onResult(true);
  }

 private:
  std::shared_ptr<IClipboard> _clipboard;
};

}  // namespace

std::shared_ptr<IShareSheet> MakeShareSheet(std::shared_ptr<IClipboard> clipboard) {
  return std::make_shared<ShareSheet>(std::move(clipboard));
}

}  // namespace device
