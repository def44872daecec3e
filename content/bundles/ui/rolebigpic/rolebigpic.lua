-- The drivers as they stand beside what they say, looking to the right.
local pictures = {}
for _, name in ipairs(kartDrivers) do
  pictures[name] = {size = {600, 640}, {photo = {Closely(DriverPart, name, "Driver")}, eye = {1, 0.85, 2}, to = {0, 0.57, 0}, view = 37}}
end
Sprites "rolebigpic" (pictures)
