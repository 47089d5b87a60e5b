#pragma once

#include <memory>
#include <string>

#include "foundation/Errors.h"
#include "foundation/TypeName.h"

namespace corvane {

/// A process-wide object that `Services` owns and notifies of every logout.
class IService {
 public:
  virtual ~IService() = default;
  virtual void OnDestroy() {}
  virtual void OnLogout() {}
};

/// Process-wide services, found by the type under which they were registered. Main thread only.
class Services {
 public:
  /// Registers the service under T, replaces the previous one, and returns it.
  template <class T>
  static T& Set(std::shared_ptr<T> service) {
    T* face = service.get();
    Put(slot_<T>, face, std::move(service));
    return *face;
  }

  /// Returns null if the service is not registered.
  template <class T>
  static T* Find() {
    return static_cast<T*>(slot_<T>);
  }

  /// Throws NullError with the name of the service if it is not registered.
  template <class T>
  static T& Get() {
    if (T* service = Find<T>()) return *service;
    throw NullError("No service is registered as " + TypeName(typeid(T)));
  }

  template <class T>
  static bool Has() {
    return Find<T>() != nullptr;
  }

  /// Notifies the service and removes it.
  template <class T>
  static void Delete() {
    Remove(slot_<T>);
  }

  /// Notifies all services in the order of registration. Errors are logged, and the remaining services are still
  /// notified.
  static void OnLogOut();
  static void DeleteAll();

 private:
  // One pointer per type makes a look-up a single read. It points to T itself, so a plain cast is enough.
  template <class T>
  static inline void* slot_ = nullptr;

  static void Put(void*& slot, void* face, std::shared_ptr<IService> service);
  static void Remove(void*& slot);
};

}  // namespace corvane
