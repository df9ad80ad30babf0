#pragma once

#include "foundation/modules/cloud_save_documents.h"
#include "platform/accounts/platform_account_manager.h"

namespace platform {

// The player's JSON documents in the platform's cloud save: private ones, and public ones that others may
// read. All calls fail until the player's account is authenticated. Callbacks may be null.
class CloudSaveClient final : public core::Object {
 public:
  template <class T>
  using Success = std::function<void(const T&)>;
  using Failure = std::function<void(const CloudSaveError&)>;

  CloudSaveClient(std::shared_ptr<IPlatformNetworking> networkClient,
                  std::shared_ptr<const Identification> identification,
                  std::shared_ptr<const PlatformAccountManager> accountManager,
                  std::shared_ptr<IPlatformLogger> logger);

  bool IsReady() const { return _accountManager->IsAuthenticated(); }

  template <class T>
  void FetchDocument(const std::string& documentId, Success<foundation::Document<T>> success, Failure error) {
    Send({HTTPMethod::Get, "/documents/" + documentId},
         Reader(&foundation::ReadGetDocumentResponse<T>, std::move(success)), std::move(error));
  }
  template <class T>
  void PublishDocument(const std::string& documentId, const T& document,
                       Success<foundation::PublishDocumentResponse> success, Failure error) {
    Send({HTTPMethod::Post, "/documents/" + documentId, "document", json::From(document)},
         Reader(&foundation::PublishDocumentResponse::Read, std::move(success)), std::move(error));
  }
  template <class T>
  void FetchPublicDocuments(const std::string& documentId, const std::vector<std::string>& accountIds,
                            Success<std::vector<foundation::PublicDocument<T>>> success, Failure error) {
    Send({HTTPMethod::Post, "/get-public-documents/" + documentId, "public_account_ids",
          json::From(accountIds)},
         Reader(&foundation::ReadGetPublicDocumentResponse<T>, std::move(success)), std::move(error));
  }
  template <class T>
  void PublishPublicDocument(const std::string& documentId, const T& document,
                             Success<foundation::PublishDocumentResponse> success, Failure error) {
    Send({HTTPMethod::Post, "/public-documents/" + documentId, "document", json::From(document)},
         Reader(&foundation::PublishDocumentResponse::Read, std::move(success)), std::move(error));
  }

 private:
  struct Call {
    HTTPMethod method;
    std::string route;
    std::string member = {};  // the name of `value` in the request's body
    json::Value value = {};
  };
  // Reads an answer and returns a function that calls the caller's callback. These are separate steps so that
  // an exception thrown by the callback doesn't count as an unreadable answer.
  using Read = std::function<std::function<void()>(const json::Value&)>;

  template <class T>
  static Read Reader(T (*read)(const json::Value&), Success<T> success) {
    return [read, success = std::move(success)](const json::Value& answer) -> std::function<void()> {
      return [success, result = read(answer)] {
        if (success) success(result);
      };
    };
  }
  void Send(Call call, Read read, Failure error);

  const std::shared_ptr<IPlatformNetworking> _networkClient;
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<const PlatformAccountManager> _accountManager;
  const std::shared_ptr<IPlatformLogger> _logger;
};

}  // namespace platform
