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

/// Takes callers in over TCP. On the loop only, but for making it.
class Door {
 public:
  /// Somebody who has come in.
  class Caller : public std::enable_shared_from_this<Caller> {
   public:
    Caller(Door& door, Socket socket) : door_(door), stream_(std::move(socket)) {}
    virtual ~Caller() = default;
    void Say(std::string_view bytes);
    /// Ends the connection once all that was said has left.
    void SeeOut();
    bool IsLeaving() const { return leaving_; }

   protected:
    /// False when there is nothing more to talk about.
    virtual bool Hear(std::string_view bytes) = 0;
    /// The connection is over.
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
