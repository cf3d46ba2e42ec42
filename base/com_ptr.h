#pragma once

#include <cstddef>
#include <utility>

namespace Kesk {

// The base of every interface whose objects are shared between subsystems.
class IReferenceCounted {
public:
    virtual ~IReferenceCounted() = default;
    virtual int AddRef() = 0;
    virtual int Release() = 0;
    virtual int GetRefCount() const = 0;
};

// Supplies the count, once for all interfaces of an object: they derive virtually from IReferenceCounted.
class ReferenceCounted : public virtual IReferenceCounted {
public:
    int AddRef() override { return ++refCount; }

    int Release() override {
        int left = --refCount;
        if (left < 1) delete this;
        return left;
    }

    int GetRefCount() const override { return refCount; }

private:
    int refCount = 0;
};

// Keeps a counted object alive.
template <class T> class com_ptr {
public:
    com_ptr(T* object = nullptr) : object(object) {
        if (object) object->AddRef();
    }
    com_ptr(const com_ptr& other) : com_ptr(other.object) {}
    com_ptr(com_ptr&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    template <class U> com_ptr(const com_ptr<U>& other) : com_ptr(other.Get()) {}
    ~com_ptr() { Reset(); }

    com_ptr& operator=(com_ptr other) noexcept {
        std::swap(object, other.object);
        return *this;
    }

    void Reset() {
        if (T* old = std::exchange(object, nullptr)) old->Release();
    }

    T* Get() const { return object; }
    T* operator->() const { return object; }
    T& operator*() const { return *object; }
    explicit operator bool() const { return object; }
    template <class U> bool operator==(const com_ptr<U>& other) const { return object == other.Get(); }
    bool operator==(const T* other) const { return object == other; }

private:
    T* object;
};

// A new counted object in its first holder.
template <class T, class... Args> com_ptr<T> MakeCounted(Args&&... args) {
    return com_ptr<T>(new T(std::forward<Args>(args)...));
}

}
