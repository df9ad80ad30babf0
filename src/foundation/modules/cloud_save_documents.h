/*
 * Converts the JSON answers of the cloud-save service into typed records. A fetched document sits
 * under "document" and public ones in the array "documents", while a publish answer has its id and
 * time at the top level.
 */
#pragma once

#include "engine/core/fields.h"

// Answers of the cloud-save service. T is the record that a document holds.
namespace foundation {

template <class T>
struct Document {
  std::string DocumentId;
  int64_t TimestampInMilliseconds = 0;
  T Data{};

  static Document Read(const json::Value& value) {
    return {value.At("documentId").Text(), value.At("timestampMilli").Int(), json::Read<T>(value.At("data"))};
  }
  // Uses the same three names as Read, so a written document can be read back; change them
  // together.
  json::Value Write() const {
    return json::Object({{"documentId", DocumentId},
                         {"timestampMilli", TimestampInMilliseconds},
                         {"data", json::From(Data)}});
  }
};

// Another player's document.
template <class T>
struct PublicDocument {
  std::string AccountId;
  T Data{};
};

template <class T>
Document<T> ReadGetDocumentResponse(const json::Value& response) {
  return Document<T>::Read(response.At("document"));
}

// Keeps the order of the array; an empty array gives an empty vector.
template <class T>
std::vector<PublicDocument<T>> ReadGetPublicDocumentResponse(const json::Value& response) {
  std::vector<PublicDocument<T>> documents;
  for (const json::Value& value : response.At("documents").Items())
    documents.push_back({value.At("accountId").Text(), json::Read<T>(value.At("data"))});
  return documents;
}

struct PublishDocumentResponse {
  std::string DocumentId;
  int64_t TimestampInMilliseconds = 0;

  static PublishDocumentResponse Read(const json::Value& response) {
    return {response.At("documentId").Text(), response.At("timestampMilli").Int()};
  }
};

}  // namespace foundation
