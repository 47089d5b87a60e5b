/*
 * Checks the global registry of services: lookup by the registered type, and the calls on logout
 * and removal. Both tests remove what they registered, so that nothing stays behind for others.
 */
#include "foundation/Services.h"

#include "support/LogLines.h"

namespace corvane {
namespace {

// Writes its calls to a string it does not own, which must outlive the service.
struct Bell : IService {
  explicit Bell(std::string& heard) : heard(heard) {}
  void OnDestroy() override { heard += "destroyed "; }
  void OnLogout() override { heard += "logout "; }
  std::string& heard;
};
struct Named {
  virtual ~Named() = default;
  int number = 7;
};
struct OtherBell : Named, Bell {  // the service is not at the start of the object
  using Bell::Bell;
};
struct BrokenService : IService {
  void OnLogout() override { throw Error("broken"); }
};

TEST(ServicesTest, FindsAServiceByTheTypeItWasRegisteredAs) {
  std::string heard;
  Services::Set<Bell>(std::make_shared<OtherBell>(heard));
  EXPECT_TRUE(Services::Has<Bell>());
  // Comparing addresses shows that the pointer was adjusted to the Bell inside the larger object.
  EXPECT_EQ(&Services::Get<Bell>().heard, &heard);
  // The object has this type, but lookup goes by the type given to Set.
  EXPECT_THROW(Services::Get<OtherBell>(), NullError);
  Services::Delete<Bell>();
  EXPECT_EQ(heard, "destroyed ");
  EXPECT_EQ(Services::Find<Bell>(), nullptr);
}

TEST(ServicesTest, AFailingServiceDoesNotKeepOthersFromTheLogout) {
  const LogLines lines;
  std::string heard;
  // Registered ahead of the bell, whose logout must still happen.
  Services::Set(std::make_shared<BrokenService>());
  Services::Set(std::make_shared<Bell>(heard));
  Services::OnLogOut();
  EXPECT_EQ(heard, "logout ");
  Services::DeleteAll();
  EXPECT_EQ(heard, "logout destroyed ");
  EXPECT_FALSE(Services::Has<BrokenService>());
}

}  // namespace
}  // namespace corvane
