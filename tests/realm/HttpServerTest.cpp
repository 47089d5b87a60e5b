#include "realm/web/HttpServer.h"

#include <filesystem>
#include <fstream>

#include "engine/files/TemporaryFolder.h"
#include "realm/Raw.h"

namespace corvane::realm {
namespace {

std::string Talk(const HttpServer& server, std::string_view text) {
  const std::string& root = server.Root();
  return realm::Talk("127.0.0.1", static_cast<std::uint16_t>(std::stoi(root.substr(root.rfind(':') + 1))), text);
}

std::string Body(const std::string& answer) { return answer.substr(answer.find("\r\n\r\n") + 4); }

TEST(HttpServer, AnswersSeveralRequestsOfOneConnectionInOrder) {
  HttpServer server;
  server.Handle("/echo", [](const HttpRequest& request) {
    return HttpReply{200, request.method + " " + request.path + " " + request.body + ";"};
  });
  server.Handle("/echo/form", [](const HttpRequest& request) {
    HttpReply reply;
    for (const auto& [name, value] : request.Form()) reply.body += name + "=" + value + ";";
    reply.delaySeconds = 0.01;
    return reply;
  });
  const std::string answer = Talk(server,
                                  "POST /echo/form HTTP/1.1\r\nContent-Length: 20\r\n\r\na=1+2%26&b=&c=%C3%BC"
                                  "PUT /echo/a%20b HTTP/1.1\r\ncontent-length: 3\r\n\r\nxyz"
                                  "GET /elsewhere HTTP/1.1\r\nConnection: close\r\n\r\n");
  const std::size_t form = answer.find("a=1 2&;b=;c=\u00fc;");
  const std::size_t echo = answer.find("PUT /echo/a b xyz;");
  const std::size_t missing = answer.find("HTTP/1.1 404");
  EXPECT_LT(form, echo) << answer;
  EXPECT_LT(echo, missing) << answer;
  EXPECT_NE(missing, std::string::npos) << answer;
}

TEST(HttpServer, ServesRangesOfFilesAndNothingOutsideTheFolder) {
  const engine::TemporaryFolder folder;
  std::filesystem::create_directory(folder / "inner");
  std::ofstream(folder / "secret") << "secret";
  std::ofstream(folder / "inner/file") << "0123456789";
  HttpServer server;
  server.Serve("/content/", folder / "inner");

  const struct {
    const char* path;
    const char* range;
    const char* status;
    const char* body;
  } cases[] = {
      {"file", "", "200", "0123456789"},
      {"file", "bytes=7-", "206", "789"},
      {"file", "bytes=2-4", "206", "234"},
      {"file", "bytes=-2", "206", "89"},
      {"file", "bytes=10-", "416", ""},
      {"../secret", "", "404", "There is no such file."},
      {"%2e%2e/secret", "", "404", "There is no such file."},
      {"a/../../secret", "", "404", "There is no such file."},
      {"", "", "404", "There is no such file."},
  };
  for (const auto& c : cases) {
    const std::string answer = Talk(server, std::string("GET /content/") + c.path + " HTTP/1.1\r\nRange: " + c.range +
                                                "\r\nConnection: close\r\n\r\n");
    EXPECT_EQ(answer.substr(9, 3), c.status) << c.path << c.range;
    EXPECT_EQ(Body(answer), c.body) << c.path << c.range;
  }
}

TEST(HttpServer, RefusesInvalidRequestsAndPublicAddresses) {
  HttpServer server;
  EXPECT_TRUE(Talk(server, "nonsense\r\n\r\n").starts_with("HTTP/1.1 400"));
  EXPECT_TRUE(Talk(server, "POST / HTTP/1.1\r\nContent-Length: -1\r\n\r\n").starts_with("HTTP/1.1 400"));
  EXPECT_TRUE(Talk(server, "GET /" + std::string(70'000, 'a')).starts_with("HTTP/1.1 431"));
  EXPECT_ANY_THROW(HttpServer("0.0.0.0"));
}

}  // namespace
}  // namespace corvane::realm
