/*
 * Sends real HTTP requests to a server run by the fixture and checks the replies. A test sets
 * handlers on the server, builds a request with To and passes it to Ask, which runs the driver
 * until the reply has arrived. Faults on the way don't throw: they come back in the reply, told
 * apart from error statuses such as 503.
 */
#include "engine/web/Web.h"

#include "engine/Driver.h"
#include "engine/files/Preferences.h"
#include "foundation/Clock.h"
#include "realm/web/HttpServer.h"

namespace engine {
namespace {

using corvane::realm::HttpReply;
using corvane::realm::HttpRequest;

class WebTest : public testing::Test {
 protected:
  WebRequest To(const std::string& path) {
    WebRequest request;
    request.address = server.Root() + path;
    return request;
  }
  WebReply Ask(WebRequest request) {
    std::optional<WebReply> got;
    Web::Send(std::move(request), [&](const WebReply& reply) { got = reply; });
    // Stops once the callback has run, or after 100 rounds, so that a lost reply gives status -1
    // instead of hanging the test.
    for (int i = 0; i < 100 && !got; ++i) driver.RunFor(1);
    return got.value_or(WebReply{-1, "no reply", "", {}});
  }

  Driver driver{{.offScreen = true}};
  corvane::realm::HttpServer server;
};

TEST_F(WebTest, SendsEveryKindOfRequest) {
  server.Handle("/", [](const HttpRequest& r) {
    std::string text = r.method + ' ' + r.path + ' ' + std::string(r.Header("Content-Type")) + ' ' + r.body;
    return HttpReply{201, text, {{"X-Made", " by us "}}};
  });
  using Method = WebRequest::Method;
  WebRequest form = To("/launch");
  form.method = Method::Post;
  form.form = {{"name", "Ä&b"}, {"empty", ""}};
  WebRequest bytes = To("/log");
  bytes.method = Method::Post;
  bytes.headers = {{"Content-Type", "text/plain"}};
  bytes.body = "a\nb";
  WebRequest file = To("/1.replay");
  file.method = Method::Put;
  // The length is given because the first byte is zero; without it, the string would end there and
  // be empty.
  file.body = std::string("\0\xff", 2);

  const WebReply got = Ask(To("/a%20b"));
  // %20 reaches the handler as a space. Two spaces end the text because content type and body are
  // both empty.
  EXPECT_EQ(got.body, "GET /a b  ");
  EXPECT_EQ(got.status, 201);
  EXPECT_TRUE(got.Succeeded());
  EXPECT_NE(std::ranges::find(got.headers, std::pair<std::string, std::string>("X-Made", "by us")), got.headers.end());
  // Ä goes out as its UTF-8 bytes C3 84, and & as %26, since a bare & would separate two fields.
  EXPECT_EQ(Ask(form).body, "POST /launch application/x-www-form-urlencoded name=%C3%84%26b&empty=");
  EXPECT_EQ(Ask(bytes).body, "POST /log text/plain a\nb");
  EXPECT_EQ(Ask(file).body, "PUT /1.replay application/octet-stream " + file.body);
}

TEST_F(WebTest, DistinguishesErrorStatusFromNetworkErrors) {
  server.Handle("/broken", [](const HttpRequest&) { return HttpReply{503, "later"}; });
  server.Handle("/cut", [](const HttpRequest&) { return HttpReply{.body = "0123456789", .cutAfter = 4}; });
  const WebReply broken = Ask(To("/broken"));
  EXPECT_FALSE(broken.NetworkError());
  EXPECT_FALSE(broken.Succeeded());
  EXPECT_EQ(broken.body, "later");

  const WebReply cut = Ask(To("/cut"));
  EXPECT_TRUE(cut.NetworkError());
  // The bytes that came before the cut are kept; resuming a download builds on this.
  EXPECT_EQ(cut.body, "0123");

  WebRequest nobody;
  nobody.address = "http://127.0.0.1:1/";
  EXPECT_TRUE(Ask(nobody).NetworkError());
}

TEST_F(WebTest, ResumesAnInterruptedDownload) {
  const std::string content(100'000, 'x');
  server.Handle("/bundle", [&](const HttpRequest& r) {
    // The handler returns the whole content to the second request too, yet status 206 and the sum
    // below show that only the missing part is sent.
    return r.Header("Range").empty() ? HttpReply{.body = content, .cutAfter = 60'000} : HttpReply{200, content};
  });
  std::string body = Ask(To("/bundle")).body;
  EXPECT_GT(body.size(), 0u);
  WebRequest rest = To("/bundle");
  rest.resumeFrom = body.size();
  const WebReply reply = Ask(rest);
  EXPECT_EQ(reply.status, 206);
  EXPECT_EQ(body + reply.body, content);
}

TEST_F(WebTest, EndsRequestsThatAreLateAbortedOrTooLarge) {
  server.Handle("/slow", [](const HttpRequest&) { return HttpReply{.body = "late", .delaySeconds = 1000}; });
  server.Handle("/large", [](const HttpRequest&) { return HttpReply{200, std::string(1001, 'x')}; });
  WebRequest slow = To("/slow");
  slow.timeoutSeconds = 20;
  const double start = corvane::Clock::Seconds();  // on a busy machine, the driver's time falls behind
  EXPECT_EQ(Ask(slow).error, "The request timed out");
  EXPECT_GE(corvane::Clock::Seconds() - start, 20);

  WebCall call = Web::Send(To("/slow"));
  call.Abort();
  driver.RunFor(1);
  ASSERT_TRUE(call.Reply().IsSet());
  EXPECT_EQ(call.Reply().Get().error, "The request was aborted");

  WebRequest large = To("/large");
  // The limit itself is allowed: 1001 bytes fail against 1000 and pass against 1001.
  large.largestBody = 1000;
  EXPECT_EQ(Ask(large).error, "The reply is too large");
  large.largestBody = 1001;
  EXPECT_TRUE(Ask(large).Succeeded());
}

TEST_F(WebTest, RefusesUnsafeAddressesRedirectsAndHeaders) {
  int asked = 0;
  server.Handle("/", [&](const HttpRequest& r) {
    ++asked;
    return r.path == "/away" ? HttpReply{302, "", {{"Location", server.Root() + "/plain"}}} : HttpReply{};
  });
  // Two of these only resemble the local machine: text before @ is user information, and the
  // digits may merely begin a longer host name.
  for (const char* address : {"http://example.com/", "http://127.0.0.1@example.com/", "http://127.0.0.1.example.com/",
                              "ftp://127.0.0.1/", "file:///etc/passwd", "127.0.0.1", "", "nonsense "}) {
    WebRequest request;
    request.address = address;
    EXPECT_EQ(Ask(request).error, "The address is refused: it must be one of https") << address;
  }
  EXPECT_TRUE(Ask(To("/away")).NetworkError());
  EXPECT_EQ(asked, 1);
  WebRequest stay = To("/away");
  stay.redirects = 0;
  EXPECT_EQ(Ask(stay).status, 302);
  WebRequest smuggler = To("/");
  // A line break would start another header. The count stays at the two requests for /away, so
  // this one did not reach the server.
  smuggler.headers = {{"X-Name", "a\r\nX-Other: b"}};
  EXPECT_TRUE(Ask(smuggler).NetworkError());
  EXPECT_EQ(asked, 2);
}

}  // namespace
}  // namespace engine
