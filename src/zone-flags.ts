// Stops zone.js from wrapping every "on…" property of every element, which takes a slow phone 80 ms at each start. The
// app doesn't need it: its handlers are added as listeners, or only settle a promise.
Object.assign(globalThis, { __Zone_disable_on_property: true });
