#include "foundation/device/store.h"

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/preferences.h"
#include "engine/core/saved_file.h"
#include "foundation/device/native_popups.h"

FIELDS(foundation::StoreOrder, {"owner", &R::Owner}, {"transactionId", &R::TransactionId}, {"sku", &R::Sku},
       {"packId", &R::PackId}, {"packType", &R::PackType}, {"documents", &R::Documents, json::Optional})

namespace foundation {

namespace {

using Orders = std::vector<StoreOrder>;

std::filesystem::path OrdersFile() { return core::Folders::Data() / "device" / "orders.json"; }

Orders ReadOrders() {
  Orders orders;
  core::ReadSavedFile(OrdersFile(),
                      [&](const json::Value& kept) { orders = json::Read<Orders>(kept, json::Strict); });
  return orders;
}

void WriteOrders(const Orders& orders) {
  std::filesystem::create_directories(OrdersFile().parent_path());
  core::ReplaceFile(OrdersFile(), json::Write(json::From(orders)));
}

}  // namespace

core::Task<StoreOutcome> TestStore::Buy(StoreOrder order) {
  const auto product = std::ranges::find(_products, order.Sku, &StoreProduct::Sku);
  if (product == _products.end()) co_return StoreOutcome::Failed;
  const Orders paid = ReadOrders();
  if (std::ranges::find(paid, order.Sku, &StoreOrder::Sku) != paid.end())
    co_return StoreOutcome::AlreadyOwned;

  core::CompletionSource<NativeDialogResponse> source;
  const auto answer = source.GetTask();
  NativePopups(_popups).ShowDialog(
      "Test store", order.Sku + "\n" + product->Price + " (no money moves)", "Buy", "Cancel",
      [source = std::move(source)](auto response) { source.Complete(response); });
  if (co_await answer != NativeDialogResponse::Yes) co_return StoreOutcome::Cancelled;
  Orders orders = ReadOrders();
  orders.push_back(std::move(order));
  WriteOrders(orders);
  co_return StoreOutcome::Bought;
}

std::vector<StoreOrder> TestStore::UndeliveredOrders(std::string_view owner) const {
  Orders orders = ReadOrders();
  std::erase_if(orders, [&](const StoreOrder& order) { return order.Owner != owner; });
  return orders;
}

void TestStore::Finish(const std::string& transactionId) {
  Orders orders = ReadOrders();
  if (std::erase_if(orders, [&](const StoreOrder& order) { return order.TransactionId == transactionId; }))
    WriteOrders(orders);
}

std::shared_ptr<IWebCheckout> TestStore::WebCheckout() {
  return core::Preferences::GetInt(kHasWebCheckout) == 1 ? shared_from_this() : nullptr;
}

}  // namespace foundation
