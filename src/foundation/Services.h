#pragma once

#include <memory>
#include <typeindex>

#include "foundation/Errors.h"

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
    T& result = *service;
    Put(typeid(T), std::move(service));
    return result;
  }

  /// The service, or null.
  template <class T>
  static T* Find() {
    return static_cast<T*>(Look(typeid(T)));
  }

  /// The service; throws NullError, naming it, when it is not registered.
  template <class T>
  static T& Get() {
    if (T* service = Find<T>()) return *service;
    throw NullError(std::string("No service is registered as ") + typeid(T).name());
  }

  template <class T>
  static bool Has() {
    return Find<T>() != nullptr;
  }

  template <class T>
  static void Delete() {
    Remove(typeid(T));
  }

  /// Tells every service, in the order of registration. A failing one is logged and the others still hear it.
  static void OnLogOut();
  static void DeleteAll();

 private:
  // The pointer kept is the one to T itself, so that Look can be cast back whatever else the class derives from.
  template <class T>
  static void Put(const std::type_info& type, std::shared_ptr<T> service) {
    void* face = service.get();
    Put(type, face, std::move(service));
  }
  static void Put(std::type_index type, void* face, std::shared_ptr<IService> service);
  static void* Look(std::type_index type);
  static void Remove(std::type_index type);
};

}  // namespace corvane
