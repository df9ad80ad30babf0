#pragma once

namespace foundation {

// Signs requests to object storage, or checks their signature: AWS Signature Version 4.
class RequestSigner {
 public:
  struct Request {
    std::string method;  // "PUT"
    std::string path;    // "/courtfall/replay/m1.qvr", not encoded
    std::map<std::string, std::string> query;
    std::map<std::string, std::string> headers;  // in lower case, with the host: all of them are signed
    std::string contentHash;                     // SHA-256 in lower-case hexadecimal, or "UNSIGNED-PAYLOAD"
  };

  // Throws core::Argument if a key is empty: everybody could sign with that.
  RequestSigner(std::string accessKey, std::string secretKey, std::string region = "us-east-1",
                std::string service = "s3");

  // The time is of the form 20261218T110241Z.
  std::string Signature(const Request& request, const std::string& time) const;
  std::string Credential(const std::string& time) const;  // who signs, and for what
  std::string Authorization(const Request& request, const std::string& time) const;  // the header's value
  // Returns the query with which anybody may send this request during the next `seconds`.
  std::map<std::string, std::string> Presign(Request request, const std::string& time, int32_t seconds) const;

  static std::string SignedHeaders(const Request& request);  // "host;range"
  static std::string HashOf(std::string_view content);

 private:
  std::string Scope(const std::string& time) const;

  std::string _accessKey, _secretKey, _region, _service;
};

}  // namespace foundation
