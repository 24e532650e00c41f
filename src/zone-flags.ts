// Wrapping every "on…" property of every element takes a slow phone 80 ms at each start. Nothing here needs it: handlers
// are added as listeners, or settle a promise.
Object.assign(globalThis, { __Zone_disable_on_property: true });
