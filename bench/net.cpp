#include <benchmark/benchmark.h>

#include <thread>

#include "../tests/net/Peer.h"
