#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "realm/web/Sockets.h"

namespace corvane::realm {

class Loop;

/// Accepts TCP connections. Only for the loop's thread, except for the constructor.
class Door {
 public:
  /// A connected client.
  class Caller : public std::enable_shared_from_this<Caller> {
   public:
    Caller(Door& door, Socket socket) : door_(door), stream_(std::move(socket)) {}
    virtual ~Caller() = default;
    void Say(std::string_view bytes);
    /// Closes the connection after all data was sent.
    void SeeOut();
    bool IsLeaving() const { return leaving_; }

   protected:
    /// Called with received data. Returns false to close the connection.
    virtual bool Hear(std::string_view bytes) = 0;
    /// Called when the connection has ended.
    virtual void Left() {}

   private:
    friend class Door;
    void Flush();
    void Serve();

    Door& door_;
    Stream stream_;
    bool leaving_ = false;
    bool gone_ = false;
  };

  using Welcome = std::function<std::shared_ptr<Caller>(Door& door, Socket socket)>;
  Door(Loop& loop, const std::string& address, std::uint16_t port, Welcome welcome);
  ~Door();
  void Open();
  void SeeAllOut();

 private:
  void Drop(const std::shared_ptr<Caller>& caller);

  Loop& loop_;
  Socket listener_;
  Welcome welcome_;
  std::set<std::shared_ptr<Caller>> callers_;
};

}  // namespace corvane::realm
