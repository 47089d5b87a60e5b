#pragma once

#include <memory>
#include <string>

#include "foundation/Errors.h"
#include "foundation/TypeName.h"

namespace corvane {

/// A process-wide object that lives in `Services` and hears of every logout.
class IService {
 public:
  virtual ~IService() = default;
  virtual void OnDestroy() {}
  virtual void OnLogout() {}
};

/// The registry of process-wide services, by the type they were registered under. Main thread only.
class Services {
 public:
  /// Registers the service under T, in place of an earlier one, and gives it back.
  template <class T>
  static T& Set(std::shared_ptr<T> service) {
    T* face = service.get();
    Put(slot_<T>, face, std::move(service));
    return *face;
  }

  /// The service, or null.
  template <class T>
  static T* Find() {
    return static_cast<T*>(slot_<T>);
  }

  /// The service; throws NullError, naming it, when it is not registered.
  template <class T>
  static T& Get() {
    if (T* service = Find<T>()) return *service;
    throw NullError("No service is registered as " + TypeName(typeid(T)));
  }

  template <class T>
  static bool Has() {
    return Find<T>() != nullptr;
  }

  /// Tells the service that it ends, then forgets it.
  template <class T>
  static void Delete() {
    Remove(slot_<T>);
  }

  /// Tells every service, in the order of registration. A failing one is logged and the others still hear it.
  static void OnLogOut();
  static void DeleteAll();

 private:
  // One pointer a type, so that a look-up is a single read. It points to T itself: the way back is a plain cast.
  template <class T>
  static inline void* slot_ = nullptr;

  static void Put(void*& slot, void* face, std::shared_ptr<IService> service);
  static void Remove(void*& slot);
};

}  // namespace corvane
